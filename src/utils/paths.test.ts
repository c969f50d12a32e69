/*
 * Checks which links `pathInside` accepts: relative ones and those on the app's own origin, where
 * several leading slashes shrink to one.
 */
import { expect, it } from 'vitest'
import { pathInside } from './paths'

it.each([
  ['/chats/5?x=1#end', '/chats/5?x=1#end'],
  ['chats/5', '/chats/5'],
  [`${location.origin}/message/7`, '/message/7'],
  ['//elsewhere.test/chats', undefined],
  ['/\\elsewhere.test', undefined],
  ['/.//elsewhere.test', '/elsewhere.test'],
  ['https://elsewhere.test/chats', undefined],
  ['javascript:alert(1)', undefined],
  ['https://', undefined],
])('finds the path inside the app of %s', (link, path) => {
  expect(pathInside(link)).toBe(path)
})
