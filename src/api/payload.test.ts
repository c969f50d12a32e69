/*
 * Checks how the payload readers tell an empty answer from a broken one, for a successful answer
 * and for that of a visitor.
 */
import { expect, it } from 'vitest'
import { MissingPayloadError } from './errors'
import { countOf, listOf, payloadOf, recordsOf } from './payload'

const done = { ret: 0, status: 'Success' }
const visitor = { ret: 1, status: 'Not logged in' }

// `recordsOf` looks for `team` and then for `teams`; the answer has neither, so it fails like the
// others.
it.each([payloadOf, listOf, countOf, recordsOf])('%o fails on an answer without its payload', (read) => {
  expect(() => read(done, 'team')).toThrow(MissingPayloadError)
})

it.each([
  [{ ...done, teams: [1, 2] }, [1, 2]],
  [{ ...done, team: 1 }, [1]],
  [{ ...done, teams: null }, []],
  [{ ...done, teams: [1, null] }, [1]],
  [visitor, []],
])('reads the records of %j', (answer, records) => {
  expect(recordsOf(answer, 'team')).toEqual(records)
})

it('takes 0 for a count, but not null for a record', () => {
  // Only `null` and `undefined` count as missing, so 0 passes.
  const answer = { ...done, count: 0, team: null }
  expect([countOf(answer, 'count'), countOf(visitor, 'count')]).toEqual([0, 0])
  expect(() => payloadOf(answer, 'team')).toThrow(MissingPayloadError)
})
