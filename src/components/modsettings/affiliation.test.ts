/*
 * Checks which group a moderator is asked about and how long a device waits between asks, with
 * times counted back from the current clock so that the cases do not go stale.
 */
import { expect, it } from 'vitest'
import type { MyGroup } from '@/records/group'
import { groupToAskAbout, mayAsk } from './affiliation'

const HOUR = 60 * 60 * 1000
const ago = (hours: number) => new Date(Date.now() - hours * HOUR).toISOString()
const group = (more: Partial<MyGroup>) => ({ id: 1, type: 'Trovana', role: 'Owner', ...more }) as MyGroup

// The age is compared in whole days: 365 days and 20 hours count as 365, which is not more than
// 365, while 366 days are due.
it.each([
  ['never confirmed', group({}), true],
  ['a year and some hours ago', group({ affiliationconfirmed: ago(365 * 24 + 20) }), false],
  ['more than a year ago', group({ affiliationconfirmed: ago(366 * 24 + 1) }), true],
  ['a member only', group({ role: 'Member' }), false],
  ['of another kind', group({ type: 'Other' }), false],
])('%s: %s', (_, one, asked) => expect(!!groupToAskAbout([one])).toBe(asked))

it('waits a week between two asks', () => {
  expect(mayAsk(undefined)).toBe(true)
  expect(mayAsk(Date.now() - 6 * 24 * HOUR)).toBe(false)
  expect(mayAsk(Date.now() - 8 * 24 * HOUR)).toBe(true)
})
