/*
 * Sends two requests for each post, one after the other: the PUT returns the id that JoinAndPost
 * needs. With a count of 0 nothing is sent.
 */
import type { Page } from '@playwright/test'
import { actAs } from '../helpers/app'

/** Posts that many OFFERs as the sample member. */
export async function addOwnPosts(page: Page, count: number) {
  for (let n = 1; n <= count; n++) {
    const post = {
      msgtype: 'Offer',
      item: `Jam jar ${n}`,
      textbody: 'Clean.',
      location: 'SB1 1AA',
      groupid: 1,
    }
    const { id } = await actAs(page, 'member', 'PUT', '/message', post)
    await actAs(page, 'member', 'POST', '/message', {
      action: 'JoinAndPost',
      id,
      email: 'member@sandbox.test',
    })
  }
}
