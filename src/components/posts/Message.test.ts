/*
 * Mounts the card of post 7 and checks what it displays from two sources: the post in the messages
 * store and the `listed` values that a list passes in. The tests cover the title, the stamps for
 * taken and promised posts, the marked search words and the photo.
 */
import { expect, it, vi } from 'vitest'
import type { Message } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { settle, showModerator } from '@/testing/screens'
import PostCard from './Message.vue'

/**
 * The post enters the store only after the card is mounted, so the card has to react to its
 * arrival. Values in `post` replace the defaults.
 */
async function show(post: Partial<Message>, props = {}) {
  const view = vi.fn()
  const card = showModerator(PostCard, { id: 7, recordView: true, ...props }, { message: { view } })
  useMessagesStore().list[7] = { id: 7, type: 'Offer', subject: 'OFFER: Sofa (Town)', arrival: '', ...post }
  await settle()
  return { card, view }
}

// A title without a colon stays whole. Otherwise the part up to the first colon goes, and the last
// brackets give the place, so "(red)" remains with the item. Empty brackets give no place.
it.each([
  ['Sofa (red) (Town AB1)', 'Sofa (red) (Town AB1)', ''],
  ['OFFER: Sofa (red) (Town AB1)', 'Sofa (red)', 'Town AB1'],
  ['Re: OFFER: lamp \\u{1f4a1} ()', 'OFFER: lamp 💡', ''],
  ['', 'unknown', ''],
])('splits the subject %j', async (subject, item, place) => {
  const { card } = await show({ subject })
  expect(card.get('[itemprop=name]').text()).toBe(item)
  expect(
    card
      .findAll('h3 + div')
      .map((line) => line.text())
      .join(),
  ).toBe(place)
})

it('stamps what the list knows to be taken, without opening it or changing the cache', async () => {
  const { card, view } = await show({ type: 'Wanted' }, { listed: { successful: true } })
  expect(card.text()).toContain('Hurray, they got what they were looking for!')
  expect(card.find('button').exists()).toBe(false)
  await card.get('h3').trigger('click')
  expect(view).not.toHaveBeenCalled()
  // The success came from `listed` alone, and must not leak into the stored post that other
  // screens share.
  expect(useMessagesStore().get(7)?.successful).toBeUndefined()
})

it('goes by the post itself, which may have been read after the list', async () => {
  // The post's own false has to win over the list's true, so a false must not be treated like a
  // missing value.
  const { card } = await show({ promised: false }, { listed: { promised: true } })
  expect(card.find('img[alt=Promised]').exists()).toBe(false)
})

// The card fades only when the post is promised to somebody else and could otherwise be replied
// to. The stamp appears in all three cases.
it.each([
  [{ promisedtome: false }, {}, true],
  [{ promisedtome: true }, {}, false],
  [{ promisedtome: false }, { replyable: false }, false],
])('fades a promised post with %j and %j: %s', async (post, props, faded) => {
  const { card } = await show({ promised: true, ...post }, props)
  expect(card.find('.faded').exists()).toBe(faded)
  expect(card.find('img[alt=Promised]').exists()).toBe(true)
})

it('marks the search word in the title and the text', async () => {
  const { card } = await show({ textbody: 'A SOFA for two' }, { listed: { matchedon: { word: 'sofa' } } })
  // The search ignores case, while the marked text keeps the case in which it was written.
  expect(card.findAll('mark').map((mark) => mark.text())).toEqual(['Sofa', 'SOFA'])
})

it('shows the thumbnail, and the placeholder when that fails', async () => {
  const { card } = await show({ attachments: [{ id: 1, path: '/large.png', paththumb: '/small.png' }] })
  await card.get('img[src="/small.png"]').trigger('error')
  expect(card.find('img[src="/small.png"]').exists()).toBe(false)
  expect(card.find('.no-photo').exists()).toBe(true)
})
