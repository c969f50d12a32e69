/*
 * Checks where a notification leads: to the thread of its news item, to a fixed page for its type,
 * or nowhere. A web address rules out the thread for some types only.
 */
import { expect, it } from 'vitest'
import { pageOfNotification } from './pageOfNotification'

const newsfeed = { id: 3, type: 'Message' }
const url = 'https://example.test'

it.each([
  [{ type: 'CommentOnCommented', newsfeed }, '/chitchat/3'],
  [{ type: 'CommentOnCommented', newsfeed, url }, undefined],
  [{ type: 'LovedPost', newsfeed, url }, '/chitchat/3'],
  [{ type: 'LovedPost' }, undefined],
  [{ type: 'Exhort', newsfeed }, '/chitchat/3'],
  [{ type: 'OpenPosts' }, '/myposts'],
  [{ type: 'GiftAid' }, '/giftaid'],
])('leads from %j to %s', (notification, page) => {
  expect(pageOfNotification(notification)).toBe(page)
})
