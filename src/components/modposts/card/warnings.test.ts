/*
 * Checks the bounds of the UK and the moderator's pattern for subjects.
 */
import { expect, it } from 'vitest'
import type { ModConfig } from '@/records/modconfig'
import { isOutsideUK, isWellFormed } from './warnings'

// The bounds themselves still count as inside; a hundredth of a degree beyond is outside.
it.each([
  [49, -16, false],
  [64, 4, false],
  [55, -16.01, true],
  [55, 4.01, true],
  [48.99, 0, true],
  [64.01, 0, true],
])('knows whether %d, %d is outside the UK', (lat, lng, outside) => {
  expect(isOutsideUK({ lat, lng })).toBe(outside)
})

// With the colouring off, the pattern is not even tried. One that cannot be compiled lets the
// subject pass.
it.each([
  [undefined, true],
  [{ coloursubj: 0, subjreg: '^OFFER' }, true],
  [{ coloursubj: 1, subjreg: '^OFFER' }, false],
  [{ coloursubj: 1, subjreg: 'sofa' }, true],
  [{ coloursubj: 1, subjreg: '(unreadable' }, true],
])('checks a subject against the rule of %o', (config, fine) => {
  expect(isWellFormed('a sofa', config as ModConfig | undefined)).toBe(fine)
})

// Without a closing bracket the pattern retries from every opening one, so the time stays short
// only because the subject is cut to 1000 characters first.
it('checks a very long subject without a freeze', () => {
  const config = { coloursubj: 1, subjreg: '^OFFER *:.*\\(.+\\)' }
  expect(isWellFormed(`OFFER: ${'('.repeat(200_000)}`, config as unknown as ModConfig)).toBe(false)
})
