/*
 * Opens the share dialog from a small component on a fixed clock, with the time of an earlier
 * refusal already in the store. The first table checks when it appears, the second what closing or
 * sharing leaves stored.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Message } from '@/records/message'
import { useMiscStore } from '@/store/misc'
import { press, settle, showModerator } from '@/testing/screens'
import { useShareDialog } from './useShareDialog'

vi.mock('@/phone', async (original) => ({
  ...(await original<object>()),
  canShare: async () => true,
  share: vi.fn(),
}))

const DAY = 24 * 60 * 60 * 1000
const NOW = Date.UTC(2030, 0, 1)
const message = { id: 1, subject: 'OFFER: Sofa', url: 'https://trovana.test/message/1' } as Message

// A fixed time makes the limit exact to the millisecond.
beforeEach(() => vi.spyOn(Date, 'now').mockReturnValue(NOW))
afterEach(() => vi.restoreAllMocks())

async function ask(options?: { maybe: boolean }, declined?: number) {
  const opener = {
    setup() {
      useMiscStore().set({ key: 'sharemodal', value: declined })
      void useShareDialog().open(message, options)
      return () => null
    },
  }
  showModerator(opener, {})
  await settle()
}

// Exactly 31 days is still quiet and one millisecond more is not; without `maybe`, even
// yesterday's refusal doesn't count.
it.each([
  [{ maybe: true }, undefined, true],
  [{ maybe: true }, NOW - 31 * DAY, false],
  [{ maybe: true }, NOW - 31 * DAY - 1, true],
  [undefined, NOW - DAY, true],
])('with %o, declined at %s, it asks: %s', async (options, declined, asks) => {
  await ask(options, declined)
  expect(!!document.querySelector('.modal')).toBe(asks)
})

it.each([
  ['a closed dialog as declined', ['Close'], NOW],
  ['nothing after a share', ['Share now', 'Close'], undefined],
])('remembers %s', async (_, buttons, declined) => {
  // Starting from yesterday's refusal shows that closing renews the time and that sharing clears
  // it.
  await ask(undefined, NOW - DAY)
  for (const button of buttons) await press(button)
  expect(useMiscStore().get('sharemodal')).toBe(declined)
})
