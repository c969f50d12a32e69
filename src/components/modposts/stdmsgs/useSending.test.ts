/*
 * Sends standard messages through the real stores to a fake API, and checks which calls are made
 * and with what. The order matters: the action is checked first, then the member's settings are
 * changed, and the message goes last.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { StdMsg } from '@/records/modconfig'
import { useFakeApi } from '@/testing/stores'
import { useSending, type Steps } from './useSending'

const calls = { save: vi.fn(), approve: vi.fn() }
let steps: Steps
const target = { userid: 5, messageid: 101, groupid: 1 }
const letter = { subject: 'Re: Sofa', body: 'Welcome' }

const send = (stdmsg: Partial<StdMsg>) => useSending(steps)(stdmsg, target, letter)

beforeEach(() => {
  // The reset is needed because one test makes saving fail for good.
  for (const call of Object.values(calls)) call.mockReset().mockResolvedValue({ ret: 0 })
  steps = {}
  useFakeApi({ user: { save: calls.save }, message: { approve: calls.approve } })
})

it('changes how often the poster gets mails, and their status, before it sends', async () => {
  await send({ id: 7, action: 'Approve', newdelstatus: 'SINGLE', newmodstatus: 'UNMODERATED' })
  // "SINGLE" stands for a frequency of -1. Frequency and status are saved in two calls, in this
  // order.
  expect(calls.save.mock.calls).toEqual([
    [{ id: 5, groupid: 1, emailfrequency: -1 }],
    [{ id: 5, groupid: 1, ourPostingStatus: 'UNMODERATED' }],
  ])
  expect(calls.approve).toHaveBeenCalledWith(101, 1, { ...letter, stdmsgid: 7 })
})

it('changes nothing for an action that it does not know', async () => {
  // "NONE" would save a frequency of 0 if the action weren't checked beforehand.
  const unknown = { action: 'Applaud' as StdMsg['action'], newdelstatus: 'NONE' } as const
  await expect(send(unknown)).rejects.toThrow('Applaud')
  expect(calls.save).not.toHaveBeenCalled()
})

it('sends nothing when a step before fails, and no longer shows that step as under way', async () => {
  calls.save.mockRejectedValue(new Error('Permission denied'))
  await expect(send({ action: 'Approve', newdelstatus: 'DIGEST' })).rejects.toThrow('Permission denied')
  expect(calls.approve).not.toHaveBeenCalled()
  // A failed step goes back to undefined, neither "doing" nor "done".
  expect(steps.frequency).toBeUndefined()
})
