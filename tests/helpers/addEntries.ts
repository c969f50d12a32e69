/*
 * Sends four independent additions side by side, as newcomer and backup. Each goes through actAs,
 * which fails the test if the server refuses it.
 */
import type { Page } from '@playwright/test'
import { actAs } from './app'

/** Adds an entry to each kind of list, as others do. */
export async function addEntries(page: Page) {
  const offer = {
    msgtype: 'Offer',
    item: 'Garden chairs',
    location: 'SB1 1AA',
    textbody: 'Four.',
    groupid: 1,
  }
  const post = async () => {
    // Posting takes two requests in order, because the second needs the id that the first returns.
    const { id } = await actAs(page, 'newcomer', 'PUT', '/message', offer)
    await actAs(page, 'newcomer', 'POST', '/message', {
      id,
      action: 'JoinAndPost',
      email: 'newcomer@sandbox.test',
    })
  }
  const addEvent = async () => {
    // The event likewise needs its id before it can join group 1.
    const { id } = await actAs(page, 'backup', 'POST', '/communityevent', { title: 'Apple day' })
    await actAs(page, 'backup', 'PATCH', '/communityevent', { id, action: 'AddGroup', groupid: 1 })
  }
  await Promise.all([
    post(),
    addEvent(),
    actAs(page, 'backup', 'POST', '/message', { id: 101, action: 'Approve', groupid: 1 }),
    actAs(page, 'newcomer', 'POST', '/newsfeed', { message: 'Who has a spare plum tree?' }),
  ])
}
