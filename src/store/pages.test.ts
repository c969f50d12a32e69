/*
 * Puts the paged fetch actions of several stores through the same checks, so that a caller can
 * treat their pages alike. Each row of the table names the API client, its method and the answer's
 * field for the records, from which a fake with a single method is built; the action then calls
 * the store with a context. A page has to keep the server's order and end with a null context when
 * there is nothing more to ask for.
 */
import { describe, expect, it, vi } from 'vitest'
import type { Context, Page } from '@/records/common'
import { useFakeApi } from '@/testing/stores'
import { useChatMessagesStore } from './chatmessages'
import { useCommentsStore } from './comments'
import { useFeedbackStore } from './feedback'
import { useLogsStore } from './logs'
import { useMembersStore } from './members'
import { useMessagesStore } from './messages'
import { useNewsfeedStore } from './newsfeed'
import { useNotificationsStore } from './notifications'
import { useSpammersStore } from './spammers'

type Action = (context: Context) => Promise<Page<{ id: number }>>

const actions: [client: string, method: string, field: string, action: Action][] = [
  ['message', 'fetchMessages', 'messages', (context) => useMessagesStore().fetchMessages({ context })],
  [
    'memberships',
    'fetchMembers',
    'members',
    (context) => useMembersStore().fetchMembers({ collection: 'Spam', context }),
  ],
  ['memberships', 'fetchFeedback', 'members', (context) => useFeedbackStore().fetch({ context })],
  ['logs', 'fetch', 'logs', (context) => useLogsStore().fetch({ logtype: 'user', context })],
  ['comment', 'fetch', 'comments', (context) => useCommentsStore().fetch({ context })],
  [
    'spammers',
    'fetch',
    'spammers',
    (context) => useSpammersStore().fetch({ collection: 'Spammer', context }),
  ],
  ['notification', 'list', 'notifications', (context) => useNotificationsStore().fetchPage({ context })],
  ['news', 'fetchFeed', 'newsfeeds', (context) => useNewsfeedStore().fetchFeed({ distance: 0, context })],
  ['chat', 'fetch', 'chatmessages', (context) => useChatMessagesStore().fetch({ chatid: 1, context })],
]

describe.each(actions)('%s.%s', (client, method, field, action) => {
  // The context in the answer is the same for every test, next 2, so a list ends either by an
  // empty page or by asking with that same context.
  function answer(records: object[]) {
    const request = vi.fn().mockResolvedValue({ ret: 0, [field]: records, context: { next: 2 } })
    useFakeApi({ [client]: { [method]: request } })
    return request
  }

  it("sends the caller's context and resolves to the records in the server's order", async () => {
    // The ids descend: an object with such keys lists them as 4, 9, so records read back from a
    // cache by Object.values would fail here.
    const request = answer([9, 4].map((id) => ({ id, userid: id, user: { id } })))
    expect(await action({ next: 1 })).toMatchObject({ records: [{ id: 9 }, { id: 4 }], context: { next: 2 } })
    // The context is looked for in the last argument, whatever other arguments a client takes
    // before it.
    expect(request.mock.lastCall?.at(-1)).toMatchObject({ context: { next: 1 } })
  })

  it.each([
    ['an empty page, although the server sends a context', [], { next: 1 }],
    ['a page that is repeated with the same context', [{ id: 9, user: { id: 9 } }], { next: 2 }],
  ])('ends the list at %s', async (_, records, asked) => {
    answer(records)
    expect(await action(asked)).toMatchObject({ records: records.map(({ id }) => ({ id })), context: null })
  })
})
