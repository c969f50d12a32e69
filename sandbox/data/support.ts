/*
 * Assembles the record of one member for Support. `supportedRecord` starts from what moderators
 * see, adds chats, bans, memberships and donations from the tables, and finally lays the fixed
 * histories of two sample members over the result.
 */
import type { SupportedUser } from '../../src/records/support'
import { messagesByRoom, roomsOf, titleOf } from './chatRecord'
import { donationsOf } from './donations'
import { groups, memberships } from './groups'
import { bans, moderatedRecord } from './members'
import { ago } from './network'
import { people, type Person } from './people'
import type { Call } from '../server/server'

type History = Partial<SupportedUser>

/**
 * Calls `make` with 0 to 3. The membership history of 14 thus names groups 1 to 4, dated 90, 120,
 * 150 and 180 days ago.
 */
const four = <Entry>(make: (n: number) => Entry) => Array.from({ length: 4 }, (_, n) => make(n))

// A member with a long history, and one without a known position.
const histories = (): Record<number, History> => ({
  14: {
    lastpush: ago({ days: 3 }),
    giftaid: { id: 14, timestamp: ago({ days: 200 }), period: 'Past4YearsAndFuture' },
    membershiphistory: four((n) => ({
      timestamp: ago({ days: 30 * (n + 3) }),
      group: { id: n + 1, nameshort: groups.get(n + 1)!.nameshort },
    })),
    emailhistory: four((n) => ({
      id: n + 1,
      timestamp: ago({ days: n + 1 }),
      subject: `What's New (${n + 2} messages)`,
      status: n ? 'Delivered' : 'Bounced',
    })),
    newsfeed: four((n) => ({
      id: 9000 + n,
      timestamp: ago({ days: 8 * (n + 1) }),
      message: ['Has anybody seen a grey cat?', 'Buy my watches!', 'Thank you all!', 'Where is the tip?'][n]!,
      ...(n === 1 && { hidden: ago({ days: 15 }), hiddenby: 1 }),
    })),
  },
  17: { privateposition: { lat: 0, lng: 0 } },
})

function positionOf({ settings }: Person) {
  const home = settings?.mylocation
  // Tests the location object and not its numbers, so a latitude of 0 still counts as a position.
  return home ? { lat: home.lat, lng: home.lng } : null
}

/** The chats that somebody is in, named as they see them. */
function chatsOf(person: Person) {
  // Grouped once for all rooms. `at(-1)` takes the last message as the latest, so it relies on
  // their order; a room without messages has no `lastdate`.
  const messages = messagesByRoom()
  return roomsOf(person).map((room) => {
    const { id, chattype, user1, user2 } = room
    return {
      id,
      chattype,
      user1,
      user2,
      name: titleOf(room, person),
      lastdate: messages.get(id)?.at(-1)?.date,
    }
  })
}

/** Somebody as Support volunteers see them. */
export function supportedRecord(person: Person, call: Call): SupportedUser {
  // `emailhistory` is split off because it is sent only when the call asks for it; a member
  // without one then gets an empty list.
  const { emailhistory, ...history } = histories()[person.id] ?? {}
  const record = moderatedRecord(person, call)
  // The order of the spreads decides: `history` comes after the computed fields, so for 14 the
  // fixed membership history replaces the one from the table, and for 17 the position becomes 0,
  // 0.
  return {
    ...record,
    messagehistory: record.messagehistory?.map((post) => ({
      ...post,
      groupname: groups.get(post.groupid)?.nameshort,
      fromaddr: person.email,
    })),
    loginlink: `${call.origin}/?u=${person.id}&k=sandbox`,
    privateposition: positionOf(person),
    newsfeedmodstatus: person.newsfeedmodstatus ?? 'Unmoderated',
    chatrooms: chatsOf(person),
    bans: bans
      .where(({ userid }) => userid === person.id)
      .map(({ bandate, groupid, bannedby }) => ({
        date: bandate,
        group: groups.get(groupid)!.namedisplay,
        byemail: people.get(bannedby)?.email ?? '',
      })),
    membershiphistory: memberships
      .where(({ userid }) => userid === person.id)
      .map(({ groupid, added }) => ({
        timestamp: added,
        group: { id: groupid, nameshort: groups.get(groupid)!.nameshort },
      })),
    donations: donationsOf(person.id),
    ...history,
    ...(call.flag('emailhistory') && { emailhistory: emailhistory ?? [] }),
  }
}
