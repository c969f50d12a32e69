/*
 * Shows the card of one pending post to a moderator and checks which actions, marks and counts it
 * offers. The tests share the post, and the one that needs other values spreads it into a copy.
 */
import { expect, it } from 'vitest'
import type { Message } from '@/records/message'
import { press, settle, showModerator } from '@/testing/screens'
import ModMessage from './ModMessage.vue'

const message = {
  id: 101,
  type: 'Offer',
  subject: 'OFFER: Lamp (Town)',
  textbody: 'Works',
  groups: [{ groupid: 1, collection: 'Pending', arrival: '2026-05-01T10:00:00Z' }],
} as unknown as Message

it('offers neither Edit nor a footer with `noactions`', async () => {
  const card = showModerator(ModMessage, { message })
  await settle()
  // Without this, the absence of Edit further down could not be put down to `noactions`.
  expect(card.text()).toContain('Edit')
  await card.setProps({ noactions: true })
  expect(card.text()).not.toContain('Edit')
  expect(card.find('footer').exists()).toBe(false)
})

it('shows no tick on Reject while its message is still being written', async () => {
  const card = showModerator(ModMessage, { message })
  await settle()
  await press('Reject')
  // Proves that the dialog is open, so that the button is looked at while the message is being
  // written.
  expect(document.querySelector('[role=dialog]')?.textContent).toContain('Send and Reject')
  // Compares the whole text, so "Send and Reject" cannot be taken for this button.
  const reject = card.findAll('footer button').find((button) => button.text() === 'Reject')
  expect(reject?.get('use').attributes('href')).not.toContain('#icon-check')
})

it('counts a null for the items still available as none', async () => {
  const card = showModerator(ModMessage, {
    message: { ...message, availableinitially: 3, availablenow: null },
  })
  await settle()
  expect(card.text()).toContain('3 available initially, 0 now')
})
