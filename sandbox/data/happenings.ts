/*
 * Stores community events and calls for volunteers in two tables of one shape, and turns a stored
 * row into the record that a request gets. Rows keep ids and ISO times only. `happeningRecord`
 * looks up the poster and the groups, words the dates and works out whether the visitor may change
 * the entry, so these follow the current state of the other tables.
 */
import type { Time } from '../../src/records/common'
import type { CommunityEvent, HappeningDate, Volunteering } from '../../src/records/happening'
import { groups, isSupport, membershipOf, moderates } from './groups'
import { ago, Table } from './network'
import { people } from './people'
import { pictureOf } from './postRecord'
import { photo } from './posts'
import type { Call } from '../server/server'

interface Occurrence {
  id: number
  start: Time
  end: Time
}

// Stored in the app's own shape; people, groups and date texts are added for each request.
type AsSeen = Omit<Volunteering, 'dates' | 'earliestDate' | 'groups' | 'user' | 'url' | 'canmodify'>

/** An event or a call for volunteers: the server treats the two alike. */
export interface StoredHappening extends AsSeen {
  userid: number
  /**
   * May be empty, as for the volunteering that serves the whole network. Then no group's
   * moderators come into play, and only the poster and Support may modify it.
   */
  groupids: number[]
  /**
   * May be empty and in any order, since the record sorts them.
   */
  dates: Occurrence[]
}

/** Hours of one day, `days` from now. */
export function on(id: number, days: number, from = 10, to = 12): Occurrence {
  const at = (hours: number) => {
    // `ago` counts backwards, so the sign is turned: `on(2, 7)` lies a week after the start of the
    // network and `on(1, -7)` a week before it.
    const time = new Date(ago({ days: -days }))
    // The hours are UTC, while the texts are worded in London time, so in summer 10 appears as
    // 11:00.
    time.setUTCHours(hours, 0, 0, 0)
    return time.toISOString()
  }
  return { id, start: at(from), end: at(to) }
}

export const happening = (
  id: number,
  userid: number,
  groupids: number[],
  title: string,
  description: string,
  more: Partial<StoredHappening> = {},
): StoredHappening => ({
  id,
  userid,
  groupids,
  title,
  description,
  location: 'Village hall, SB1 1AA',
  photo: null,
  dates: [],
  pending: false,
  expired: false,
  added: ago({ days: 6 }),
  ...more,
})

const GONE = 99
const pending = { pending: true, added: ago({ hours: 9 }) }

/**
 * The dates cover the cases: entry 1 has one past and three to come, entry 2 only a past one, so
 * `isOver` is true for it.
 */
export const communityevents = new Table<StoredHappening>(() => [
  happening(
    1,
    9,
    [1],
    'Repair café',
    'Bring what is broken, and we mend it together. Tea and cake are free.',
    {
      dates: [on(1, -7), on(2, 7), on(3, 14), on(4, 21)],
      photo: photo(1101, 'Toasters on a table'),
      contactname: 'Priya Nair',
      contactemail: 'priya@example.test',
      contactphone: '0117 496 0000',
      contacturl: 'https://repair.example.test/',
    },
  ),
  happening(2, 9, [1], 'Seed swap', 'Swap what you saved last autumn.', { dates: [on(5, -20)] }),
  happening(3, 5, [1], 'Clothes swap', 'Five things in, five things out.', { dates: [on(6, 5, 14, 17)] }),
  happening(4, 25, [2], 'Litter pick', '', { dates: [on(7, 3, 9, 11)], location: null }),
  happening(11, 9, [1], 'Toy library', 'Borrow a toy for a month \\u{1f9f8}, then bring it back.', {
    ...pending,
    dates: [on(8, 9), on(9, 39)],
    photo: photo(1102, 'Wooden toys'),
  }),
  happening(12, 10, [2], 'Car boot sale', 'Pitches are ten pounds each.', {
    ...pending,
    dates: [on(10, 12)],
  }),
  happening(13, GONE, [1], 'Book exchange', 'By the bus stop, all day long.', {
    ...pending,
    dates: [on(11, 4, 8, 18)],
  }),
])

/**
 * Ids start at 1 again as in the events table, so an id alone does not tell which kind an entry
 * is. Entry 4 is closed by its `expired` flag; having no dates, it does not count as over.
 */
export const volunteerings = new Table<StoredHappening>(() => [
  happening(1, 9, [1], 'Drivers for the food bank', 'Collect from two shops and bring it to the hall.', {
    timecommitment: 'Two hours on a Friday',
    dates: [on(1, -5), on(2, 2), on(3, 9)],
    photo: photo(1111, 'Boxes of vegetables'),
    contactname: 'Priya Nair',
    contactemail: 'priya@example.test',
  }),
  happening(2, 3, [], 'Answer mails from members', 'From home, for the whole network.', {
    timecommitment: 'An hour a week',
    location: 'Anywhere',
  }),
  happening(3, 5, [1], 'Help in the community garden', 'Digging, planting, and soup afterwards.', {
    timecommitment: 'Whenever you like',
    added: ago({ days: 32 }),
  }),
  happening(4, 5, [1], 'Read to children', 'At the library, in small groups.', {
    timecommitment: 'Half an hour on Saturdays',
    added: ago({ days: 90 }),
    renewed: ago({ days: 60 }),
    expired: true,
  }),
  happening(5, 25, [2], 'Sort donations', ''),
  happening(11, 9, [1], 'Walk dogs', 'For people who have just come out of hospital.', {
    ...pending,
    timecommitment: 'Three times a week',
    dates: [on(4, 6, 8, 9)],
  }),
  happening(12, 10, [2], 'Sell our watches', 'Work from home, earn a fortune.', {
    ...pending,
    timecommitment: 'As much as you can',
  }),
  happening(13, GONE, [1], 'Paint the playground', 'Brushes are there.', {
    ...pending,
    timecommitment: 'One weekend',
  }),
])

// The network is in one time zone, whatever the server's is.
const format = new Intl.DateTimeFormat('en-GB', {
  weekday: 'short',
  day: 'numeric',
  month: 'short',
  hour: '2-digit',
  minute: '2-digit',
  timeZone: 'Europe/London',
})

/**
 * Goes by the end, so something that is going on now is not past. The clock is the real one, not
 * the start of the network.
 */
export const isPast = ({ end }: Occurrence) => Date.parse(end) < Date.now()

const worded = (date: Occurrence): HappeningDate & { start: Time } => ({
  ...date,
  string: {
    start: format.format(new Date(date.start)),
    end: format.format(new Date(date.end)),
    past: isPast(date),
  },
})

/** Its last date has passed. */
export const isOver = ({ dates }: StoredHappening) => dates.length > 0 && dates.every(isPast)

/**
 * Moderating any one of the groups is enough. Without a visitor the answer is false.
 */
export const mayModify = ({ userid, groupids }: StoredHappening, { visitor }: Call) =>
  !!visitor &&
  (visitor.id === userid || isSupport(visitor) || groupids.some((groupid) => moderates(visitor, groupid)))

export function happeningRecord(stored: StoredHappening, path: string, call: Call) {
  // The ids are split off here so that they do not reach the client; `user` and `groups` take
  // their place.
  const { userid, groupids, ...rest } = stored
  const poster = people.get(userid)
  // `toSorted` leaves the stored row as it was. Comparing text puts the dates in time order
  // because all are ISO strings in UTC of the same length.
  const dates = stored.dates.toSorted((a, b) => a.start.localeCompare(b.start)).map(worded)
  const record: CommunityEvent & Volunteering = {
    ...rest,
    dates,
    earliestDate: dates.find(({ string }) => !string!.past) ?? dates[0],
    photo: stored.photo && pictureOf(stored.photo, call.origin),
    groups: groupids.map((groupid) => {
      // Each id in `groupids` must exist in `groups`, or this line throws. A missing poster is
      // tolerated: `user` is then undefined.
      const { id, nameshort, namedisplay } = groups.get(groupid)!
      const ourPostingStatus = membershipOf(userid, groupid)?.ourpostingstatus
      return { id, nameshort, namedisplay, ourPostingStatus }
    }),
    user: poster && { id: poster.id, displayname: poster.displayname },
    url: `${call.origin}${path}/${stored.id}`,
    canmodify: mayModify(stored, call),
  }
  return record
}
