/*
 * Checks what `record` reports for each kind of answer, and what `sentDonations` holds under the
 * description during and after the request. An unclear answer must leave 'unknown' behind, while a
 * definite failure clears the entry.
 */
import { expect, test, vi } from 'vitest'
import { APIError, NetworkError, OutcomeUnknownError, SupersededError } from '@/api/errors'
import { useFakeApi } from '@/testing/stores'
import { useDonationsStore } from './donations'
import { sentDonations } from './helpers/sentDonations'

const refused = new APIError({ path: '/donations', method: 'POST' }, { status: 200, data: { ret: 2 } }, 'No')

// The columns are the outcome, what `add` returns or throws, and the entry left afterwards. An
// answer without an id counts as failed.
test.each([
  ['recorded', 7, 'recorded'],
  ['failed', undefined, undefined],
  ['failed', refused, undefined],
  ['failed', new NetworkError(), undefined],
  ['unknown', new OutcomeUnknownError(), 'unknown'],
  // The sign-in was renewed while the donation was on its way.
  ['unknown', new SupersededError(), 'unknown'],
])('a donation is "%s" after %s, and the device remembers "%s"', async (outcome, answer, kept) => {
  const whileSent = vi.fn()
  const add = async () => {
    // Noted here but checked later, because `record` would catch an expectation that failed inside
    // `add`.
    whileSent(await sentDonations.get('Gift'))
    if (answer instanceof Error) throw answer
    return answer
  }
  useFakeApi({ donations: { add } })
  const donation = { userid: 5, amount: 1, date: '2024-07-01' }
  expect(await useDonationsStore().record('Gift', donation)).toMatchObject({ outcome })
  expect(whileSent).toHaveBeenCalledWith('unknown')
  expect(await sentDonations.get('Gift')).toBe(kept)
})
