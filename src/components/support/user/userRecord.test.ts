/*
 * Tests the functions that pick out parts of a user's record, and the links for signing in as that
 * user. The two helpers fill in the required fields, so that each test names just the ones it is
 * about.
 */
import { expect, it } from 'vitest'
import type { ChatRoom } from '@/records/chat'
import type { SupportedUser } from '@/records/support'
import { impersonationLinks } from './impersonationLinks'
import { distinctHistory, memberChats, otherEmails, otherUserOf } from './userRecord'

const user = (fields: Partial<SupportedUser>): SupportedUser => ({ id: 14, displayname: 'Vera', ...fields })
const chat = (fields: Partial<ChatRoom>): ChatRoom => ({ id: 1, chattype: 'User2User', name: '', ...fields })

it('keeps the first history entry of each time', () => {
  // The ids are positions, so entry 2 repeats the time of entry 0 and is the one to go.
  const membershiphistory = ['2024-01-01', '2024-02-01', '2024-01-01'].map((timestamp, id) => ({
    timestamp,
    group: { id, nameshort: '' },
  }))
  expect(distinctHistory(user({ membershiphistory })).map(({ group }) => group.id)).toEqual([0, 1])
})

it("leaves out the main address and the network's own", () => {
  const emails = [
    { id: 1, email: 'main@example.test' },
    { id: 2, email: 'vera@users.sandbox.test', ourdomain: true },
    { id: 3, email: 'old@example.test' },
  ]
  // The first address goes because it is the main one, the second because of its `ourdomain` flag.
  expect(otherEmails(user({ email: 'main@example.test', emails }))).toEqual([emails[2]])
})

it("lists chats newest first, empty ones last, and none of the volunteers' own", () => {
  const chatrooms = [
    chat({ id: 1 }),
    chat({ id: 2, lastdate: '2024-01-01' }),
    chat({ id: 3, lastdate: '2024-03-01', chattype: 'Mod2Mod' }),
    chat({ id: 4, lastdate: '2024-02-01', chattype: 'User2Mod' }),
  ]
  // Chat 3 is the newest but is between volunteers. Of the rest, 4 is from February, 2 from
  // January, and 1 has no date.
  expect(memberChats(user({ chatrooms })).map(({ id }) => id)).toEqual([4, 2, 1])
})

// Each row gives the type of chat, who looks at it and the expected other user. With no viewer,
// the first user is returned.
it.each([
  ['User2User', 14, 9],
  ['User2User', 9, 14],
  ['User2User', undefined, 14],
  ['User2Mod', 14, undefined],
] as const)('in a %s chat seen by %s, the other user is %s', (chattype, pov, other) => {
  expect(otherUserOf(chat({ chattype, user1: 14, user2: 9 }), pov)).toBe(other)
})

it('sends a sign-in key to the development site only when one is set', () => {
  // The part up to `?u` is replaced, so the path `/settings` goes while the query stays whole. The
  // slash at the end of the site's address must not be doubled.
  const link = 'https://live.example.test/settings?u=14&k=secret'
  expect(impersonationLinks(link, '').map(({ href }) => href)).toEqual([link])
  expect(impersonationLinks(link, 'http://localhost:3000/')[1]).toEqual({
    label: 'Impersonate (localhost:3000)',
    href: 'http://localhost:3000/?u=14&k=secret',
  })
  // Without a sign-in link there is nothing to offer, even if a development site is set.
  expect(impersonationLinks(undefined, 'http://localhost:3000')).toEqual([])
})
