/*
 * Holds versions against 0.3.104: the first differing part of three decides, and a missing or
 * non-numeric part is skipped.
 */
import { expect, it } from 'vitest'
import { versionOutOfDate } from './version'

it.each([
  ['0.3.105', true],
  ['0.4', true],
  ['0.10.0', true],
  ['1.0.0', true],
  ['0.3.104', false],
  ['0.3', false],
  ['0.3.104.9', false],
  ['0.2.999', false],
  ['0.3.x', false],
  ['x.3.105', true],
  ['', false],
])('tells whether %j is newer than the installed version: %s', (version, newer) => {
  expect(versionOutOfDate(version, '0.3.104')).toBe(newer)
})
