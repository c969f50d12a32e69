/*
 * Pence appear only for a broken amount; text is converted first.
 */
import { expect, it } from 'vitest'
import { pounds } from './pounds'

it.each([
  [5, '£5'],
  [12.5, '£12.50'],
  ['0.05', '£0.05'],
])('writes %s as %s', (amount, text) => {
  expect(pounds(amount)).toBe(text)
})
