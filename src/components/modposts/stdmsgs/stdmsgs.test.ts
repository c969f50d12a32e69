/*
 * Checks the order in which standard messages are listed, and when a press may send one without
 * opening it first.
 */
import { expect, it } from 'vitest'
import type { ModConfig, StdMsg } from '@/records/modconfig'
import { copyStdMsgs, sendsAtOnce } from './stdmsgs'

// A repeated id counts once, an id in quotes works as a number, and the unknown 99 is skipped. An
// unusable order leaves the messages as they stand.
it.each([
  ['[12,7,12]', [12, 7, 9]],
  ['["12",99]', [12, 7, 9]],
  ['[]', [7, 9, 12]],
  [undefined, [7, 9, 12]],
  ['not json', [7, 9, 12]],
  ['null', [7, 9, 12]],
])('orders the standard messages by %s', (messageorder, expected) => {
  const config = { messageorder, stdmsgs: [{ id: 7 }, { id: 9 }, { id: 12 }] } as ModConfig
  expect(copyStdMsgs(config).map(({ id }) => id)).toEqual(expected)
})

it.each<[string, Partial<StdMsg>, boolean]>([
  ['is as it was', { body: 'Thanks!' }, true],
  ['does something else', { action: 'Delete Approved Member' }, false],
  ['has another name', { title: 'No thanks' }, false],
  ['is to be edited first', { autosend: 0 }, false],
])('sends a message at once if it %s: %j', (_, changes, expected) => {
  const shown = { title: 'Thank you', action: 'Delete Approved Message', autosend: 1 } as StdMsg
  // The changes are laid over the message that the button shows.
  expect(sendsAtOnce({ ...shown, ...changes }, shown)).toBe(expected)
})
