/*
 * Registers '/noticeboard', which lists, adds, checks, renames and removes noticeboards kept in a
 * table of mostly generated rows. Each board carries its checks with the newest first: POST puts a
 * new check at the front, and the list reads only the front one to decide whether a board is still
 * shown. Stored rows hold user ids, which record replaces with names.
 */
import type { Noticeboard, NoticeboardCheck } from '../../src/records/noticeboard'
import { ago, now, Table } from '../data/network'
import { people } from '../data/people'
import { TOWNS } from '../data/towns'
import { open, refuse, resource, type Call } from '../server/server'

/**
 * Keeps the id of whoever checked; record turns it into `user`.
 */
type Check = Omit<NoticeboardCheck, 'user'> & { userid?: number }

interface Board extends Omit<Noticeboard, 'addedby' | 'checks'> {
  userid?: number
  checks: Check[]
}

/**
 * Includes the two boards written out by hand, so 1998 are generated, with ids 3 to 2000.
 */
const COUNT = 2000
const PLACES = ['Village green', 'Supermarket', 'Café', 'Library', 'Post office', 'Church hall', 'Bus stop']

export const noticeboards = new Table<Board>(() => [
  {
    id: 1,
    name: 'Ashcombe library',
    description: 'Ask at the desk, they keep some pins.',
    lat: 52.501,
    lng: -1.502,
    added: ago({ days: 400 }),
    userid: 9,
    checks: [
      { id: 1, checkedat: ago({ days: 3 }), refreshed: 1, comments: 'The old one was torn.', userid: 5 },
      { id: 2, checkedat: ago({ days: 60 }), comments: 'It has moved to the first floor.', userid: 10 },
      { id: 3, checkedat: ago({ days: 150 }), userid: 11 },
      { id: 4, checkedat: ago({ days: 200 }), refreshed: 1 },
      { id: 5, checkedat: ago({ days: 300 }), inactive: 1, userid: 99 },
    ],
  },
  { id: 2, name: 'Birchley bakery', lat: 52.551, lng: -1.421, added: ago({ days: 20 }), checks: [] },
  ...Array.from({ length: COUNT - 2 }, (_, n) => {
    // Towns and places repeat in turn, and the remainders spread the boards around each town by
    // less than 0.05 degrees. For n = 10 the place is 'Library', the latitude moves by 50 / 1000 -
    // 0.04 = 0.01 and the longitude by 80 / 1000 - 0.045 = 0.035.
    const town = TOWNS[n % TOWNS.length]!
    return {
      id: 3 + n,
      name: `${PLACES[n % PLACES.length]}, ${town.name}`,
      lat: town.lat + ((n * 37) % 80) / 1000 - 0.04,
      lng: town.lng + ((n * 53) % 90) / 1000 - 0.045,
      added: ago({ days: 30 + n }),
      checks: [],
    }
  }),
])

/**
 * Gives undefined for a missing id or an unknown person, so a board or check can be shown without
 * a name.
 */
const nameOf = (userid?: number) => {
  const person = people.get(userid)
  return person && { displayname: person.displayname }
}

const record = ({ userid, checks, ...board }: Board): Noticeboard => ({
  ...board,
  addedby: nameOf(userid),
  checks: checks.map(({ userid: by, ...check }) => ({ ...check, user: nameOf(by) })),
})

const find = (call: Call) => noticeboards.get(call.number('id')) ?? refuse('No such noticeboard')

// Declining records only the time.
const actions: Record<string, (call: Call) => Partial<Check>> = {
  Refresh: () => ({ refreshed: 1 }),
  Decline: () => ({}),
  Inactive: () => ({ inactive: 1 }),
  Comments: (call) => ({ comments: call.text('comments') }),
}

resource('/noticeboard', {
  GET: open((call) => {
    if (call.has('id')) return { noticeboard: record(find(call)) }
    // Only the latest check counts. Board 1 was once reported inactive but has newer checks, so it
    // is listed, as is a board without checks.
    const known = noticeboards.where(({ checks }) => !checks[0]?.inactive)
    return { noticeboards: known.map(({ id, name, lat, lng }) => ({ id, name, lat, lng })) }
  }),

  POST: (call) => {
    const { id: userid } = call.me
    // Without an action this adds a board that has only a place; PATCH gives it a name later.
    if (!call.has('action')) {
      const place = { lat: call.number('lat'), lng: call.number('lng') }
      return { id: noticeboards.add({ ...place, added: now(), userid, checks: [] }).id }
    }
    const { checks } = find(call)
    // Worked out before the list is touched, so an unknown action adds no check.
    const done = (actions[call.text('action')] ?? refuse('Unknown action'))(call)
    // Check ids count separately on each board: board 1 goes from 5 to 6, and the 0 makes the
    // first check on an empty board number 1. The check has to go to the front, since the list
    // above looks there for the latest.
    checks.unshift({ id: Math.max(0, ...checks.map(({ id }) => id)) + 1, checkedat: now(), userid, ...done })
  },

  PATCH: (call) => {
    const board = find(call)
    // A name is read on every change, even when only the description is new.
    Object.assign(board, { name: call.text('name'), ...call.pick('description') })
  },

  DELETE: (call) => void noticeboards.delete(find(call).id),
})
