/*
 * Checks which text before the caret is an open mention: an empty string means one has just begun,
 * undefined that there is none.
 */
import { expect, it } from 'vitest'
import { typedName } from './mentions'

it.each([
  ['@', ''],
  ['Thanks @Priya N', 'Priya N'],
  ['@Mel Green and (@we', 'we'],
  ['Write to mel@example', undefined],
  ['zoë@', undefined],
  ['@Mel\nHello', undefined],
])('finds the name being typed in %j', (text, name) => {
  expect(typedName(text)).toBe(name)
})
