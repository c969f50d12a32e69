/*
 * Mounts a single chat message on a moderator's screen and inspects the rendered article. The
 * moderator is neither Mel nor Priya, so `pov` decides whose side the message is seen from. Each
 * test overrides only the fields of the message it is about.
 */
import { expect, it } from 'vitest'
import type { ChatMessage as Record, ChatRoom } from '@/records/chat'
import type { Message } from '@/records/message'
import { useMiscStore } from '@/store/misc'
import { press, settle, showModerator } from '@/testing/screens'
import ChatMessage from './ChatMessage.vue'

const mel = { id: 5, displayname: 'Mel' }
const priya = { id: 9, displayname: 'Priya' }
const chat: ChatRoom = { id: 1, chattype: 'User2User', name: 'Mel and Priya', user1: mel, user2: priya }
const refmsg = { id: 7, type: 'Offer', subject: 'OFFER: Lamp', availablenow: 1, promisecount: 1 } as Message

/** A message of Mel's, as a moderator reads it from Mel's side. */
async function show(more: Partial<Record>, props: object = {}) {
  // Mel is the author unless a test says otherwise, and `pov` is Mel too, which makes the message
  // 'mine'.
  const chatmessage = {
    id: 1,
    chatid: 1,
    userid: mel.id,
    type: 'Default',
    date: '2024-03-04T09:00:00Z',
    ...more,
  }
  showModerator(
    ChatMessage,
    { chat, chatmessage, chatusers: [mel, priya], otheruser: priya, pov: mel.id, ...props },
    {},
  )
  useMiscStore().set({ key: 'tendrix', value: true })
  // The article is read only after pending updates have settled.
  await settle()
  return document.querySelector('article')!
}

it("shows a promise from a member's side, with nothing to do in their name", async () => {
  const message = await show({ type: 'Promised', refmsg })
  expect(message.textContent).toContain('You promised Priya:')
  expect(message.classList).toContain('mine')
  expect(message.querySelector('button')).toBeNull()
})

it('ignores a point of view that is not in the chat', async () => {
  // 77 is neither user1 nor user2, so Mel's message is no longer shown as one's own.
  expect((await show({ message: 'Hello' }, { pov: 77 })).classList).not.toContain('mine')
})

it('links addresses for moderators, and takes nothing as markup', async () => {
  const message = await show({ message: '<i>Pay</i> at https://a.test/pay' })
  // The tags stay visible as text, so no `i` element may exist.
  expect(message.querySelector('i')).toBeNull()
  expect(message.querySelector('a')?.href).toBe('https://a.test/pay')
})

it('folds a long message, and links only the first fifty of thousands of addresses', async () => {
  // The first address is one unbroken run of 100 × 19 = 1900 characters. After a space, each
  // further one takes 17, so the seventh address starts at 1901 + 5 × 17 = 1986, just before the
  // fold.
  const message = await show({
    message: `${'https://a.test/pay?'.repeat(100)} ${'https://b.test/x '.repeat(4000)}`,
  })
  const links = () => [...message.querySelectorAll('a')].map(({ href }) => new URL(href).host)
  expect(message.textContent.length).toBeLessThan(2100)
  // The text is cut within the seventh address.
  expect(links()).toEqual(['a.test', ...Array(5).fill('b.test')])
  await press('Read more')
  // Unfolded, the text has about 69,900 characters and 4001 addresses, of which 50 become links.
  expect(message.textContent.length).toBeGreaterThan(60_000)
  expect(links()).toHaveLength(50)
})

it('marks mail addresses for the review', async () => {
  const message = await show({ message: 'Write to lou@a.test' }, { highlightEmails: true })
  expect(message.querySelector('mark')?.textContent).toBe('lou@a.test')
})

it('shows neither directions nor a map of a deleted address', async () => {
  const postcode = { id: 1, name: 'SB1 1AA', lat: 52, lng: -1 }
  // The record still holds the street, the directions and a position, but no id. Their absence
  // from the screen is therefore not due to missing data.
  const address = { singleline: '1 Mill Lane', multiline: '1 Mill Lane', instructions: 'Blue door', postcode }
  const { textContent } = await show({ type: 'Address', address })
  expect(textContent).toContain('This address has been deleted.')
  expect(textContent).not.toMatch(/Mill Lane|Blue door|Maps/)
})
