/*
 * Drives the composer against a fake API and compares the texts that reach `send`. Both cases
 * change the saved draft in the misc store from outside, because the composer checks that draft
 * before each text it sends.
 */
import { expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import type { ChatMessage } from '@/records/chat'
import { useAuthStore } from '@/store/auth'
import { useMiscStore } from '@/store/misc'
import { later, useFakeApi } from '@/testing/stores'
import { useComposer } from './useComposer'

// The id 12 has to match the ending of the `chatdraft-12` and `chatunconfirmed-12` keys below.
vi.mock('../pane/useChat', () => ({
  useOpenChat: () => ({ id: 12, chat: {}, scrollToLatest: () => {} }),
}))

/** Opens a chat in which the server has these messages. */
function setUp(chatmessages: ChatMessage[] = []) {
  const send = vi.fn(async ({ message }: { message?: string }) => ({ ret: 0, id: message!.length }))
  const fetch = async () => ({ ret: 0, chatmessages })
  const app = createApp({}).use(
    useFakeApi({ chat: { send, fetch, fetchChat: async () => ({ id: 12 }) } as never }),
  )
  useAuthStore().setUser({ id: 5, displayname: 'Pat' })
  const sent = () => send.mock.calls.map(([{ message }]) => message)
  // `open` is left to the test, so that a draft can be stored before the composer first reads it.
  return { misc: useMiscStore(), send, sent, open: () => app.runWithContext(useComposer) }
}

it('sends only what was written after a text that has arrived without an answer', async () => {
  const { misc, sent, open } = setUp([
    { id: 7, chatid: 12, userid: 5, type: 'Default', message: 'On my way', date: '' },
  ])
  misc.set({ key: 'chatdraft-12', value: 'On my way\nSee you' })
  // Message 7 is newer than `afterId` 6, so it can count as the result of this attempt.
  const attempt = { afterId: 6, sentAt: Date.now(), pageOpenedAt: performance.timeOrigin }
  misc.set({ key: 'chatunconfirmed-12', value: { content: { message: 'On my way' }, ...attempt } })
  await open().sendText()
  expect(sent()).toEqual(['See you'])
})

it('does not repeat what another tab has sent while an earlier text was on its way', async () => {
  const { misc, send, sent, open } = setUp()
  const [answer, finish] = later<{ ret: number; id: number }>()
  // The first send hangs until `finish` is called. The second sendText therefore finds a queue for
  // the chat, adds 'See you' to it and returns at once.
  send.mockReturnValueOnce(answer)
  const { text, sendText } = open()
  text.value = 'On my way'
  const sending = sendText()
  text.value = 'See you'
  await sendText()
  // An empty draft no longer starts with 'See you', so the loop stops there once the first answer
  // is in.
  misc.set({ key: 'chatdraft-12', value: '' })
  finish({ ret: 0, id: 7 })
  await sending
  expect(sent()).toEqual(['On my way'])
})
