/*
 * Serves donation totals, records external donations, and keeps Gift Aid declarations in a table
 * of its own. Members read, replace and delete their own declaration, while holders of the GiftAid
 * permission search, list and settle those of others. The list for review and the work counter
 * share one filter, so a declaration leaves both once it's marked reviewed or its period becomes
 * Declined.
 */
import type { FoundGiftAid, GiftAid, GiftAidToReview } from '../../src/records/donation'
import { donations, donationsOf } from '../data/donations'
import { mustHave } from '../data/groups'
import { ago, now, Table } from '../data/network'
import { people } from '../data/people'
import { open, refuse, resource, type Call } from '../server/server'
import { countWork } from '../data/work'

// Three groups are below, at and above the target; the network is below it.
const TOTALS: Record<number, { target: number; raised: number }> = {
  1: { target: 350.75, raised: 120.9 },
  2: { target: 200, raised: 200 },
  3: { target: 150, raised: 410.5 },
}
const NETWORK = { target: 2000, raised: 1234.56 }

const thisMonth = () => now().slice(0, 7)

resource('/donations', {
  GET: open((call) => {
    // No group means key 0, which TOTALS lacks, so that request and one for an unlisted group both
    // fall back to NETWORK.
    const total = TOTALS[call.optionalNumber('groupid') ?? 0] ?? NETWORK
    // What volunteers record by hand counts for the network.
    const added = donations
      .where(({ source, timestamp }) => source === 'External' && timestamp.startsWith(thisMonth()))
      .reduce((sum, { GrossAmount }) => sum + GrossAmount, 0)
    // Compared by identity, so only the fallback gets the additions: 50 recorded this month turns
    // 1234.56 into 1284.56. The spread makes a copy; adding to NETWORK itself would count the same
    // donations again on the next request.
    return { donations: total === NETWORK ? { ...total, raised: total.raised + added } : total }
  }),

  PUT: (call) => {
    mustHave(call.me, 'GiftAid')
    const { id: userid } = people.get(call.number('userid')) ?? refuse('No such member')
    const GrossAmount = call.number('amount')
    // Noon UTC falls on the same calendar day in British time, summer or winter.
    const date = new Date(`${call.text('date')}T12:00:00Z`)
    // Has to come before toISOString, which throws a RangeError on an invalid date.
    if (Number.isNaN(date.getTime())) refuse('Unknown date')
    return {
      id: donations.add({ userid, GrossAmount, timestamp: date.toISOString(), source: 'External' }).id,
    }
  },
})

interface Declaration extends GiftAid {
  reviewed: boolean
}

/**
 * The rows need partsOf, a const further down, so this function mustn't run before the module has
 * got that far.
 */
const declarations = new Table<Declaration>(() => [
  declared(1, 25, 'Marsh', '2 Hill Road\nAshcombe\nSB1 1AA', { timestamp: ago({ days: 1 }) }),
  declared(2, 9, 'Priya Nair', '14 Mill Lane\nAshcombe\nSB1 1AA', { timestamp: ago({ days: 2 }) }),
  declared(3, 26, 'Amir Shah', 'Rose Cottage\nBirchley', { timestamp: ago({ days: 3 }) }),
  declared(4, 27, 'Joan Pike', '7 High Street\nAshcombe\nSB1 2BB', { period: 'This', reviewed: true }),
  declared(5, 28, 'Rhys Bevan', '9 High Street\nAshcombe\nSB1 2BB', { period: 'Declined' }),
])

/** The parts that the server extracts from an address. */
const partsOf = (homeaddress: string) => ({
  postcode: homeaddress.match(/[A-Z]{1,2}\d[A-Z\d]? \d[A-Z]{2}/i)?.[0] ?? null,
  housenameornumber: homeaddress.match(/^\d+\w?/)?.[0] ?? null,
})

/**
 * Spreads `more` last, so it can override the defaults and even the parts taken from the address.
 * "2 Hill Road\nAshcombe\nSB1 1AA" yields house number 2 and postcode SB1 1AA; "Rose
 * Cottage\nBirchley" yields null for both.
 */
function declared(
  id: number,
  userid: number,
  fullname: string,
  homeaddress: string,
  more: Partial<Declaration> = {},
): Declaration {
  return {
    id,
    userid,
    fullname,
    homeaddress,
    ...partsOf(homeaddress),
    timestamp: now(),
    period: 'Past4YearsAndFuture',
    reviewed: false,
    ...more,
  }
}

/**
 * Of the sample rows, 1 to 3 wait; 4 is reviewed and 5 is declined.
 */
const waiting = () => declarations.where(({ reviewed, period }) => !reviewed && period !== 'Declined')

countWork('giftaid', (me) => (me.permissions?.includes('GiftAid') ? waiting().length : 0))

const mine = (call: Call) => declarations.find(({ userid }) => userid === call.me.id)

/**
 * Looks at declarations in any state, reviewed and declined ones too: "ashcombe" finds 1, 2, 4 and
 * 5.
 */
function search(words: string): FoundGiftAid[] {
  const found = declarations.where(({ fullname, homeaddress }) =>
    `${fullname} ${homeaddress}`.toLowerCase().includes(words.toLowerCase()),
  )
  return found.map(({ reviewed, ...declaration }) => ({
    ...declaration,
    email: people.get(declaration.userid)?.email ?? '',
    donations: donationsOf(declaration.userid),
  }))
}

const PERIODS = ['Past4YearsAndFuture', 'Since', 'This', 'Future', 'Declined']

resource('/giftaid', {
  GET: (call) => {
    // Members asking for their own declaration leave here, ahead of the permission check that
    // guards everybody else's.
    if (!call.flag('all') && !call.has('search')) return { giftaid: mine(call) }
    mustHave(call.me, 'GiftAid')
    if (call.has('search')) return { giftaids: search(call.text('search')) }
    const giftaids: GiftAidToReview[] = waiting().map(({ reviewed, ...declaration }) => ({
      ...declaration,
      email: people.get(declaration.userid)?.emails ?? [],
    }))
    return { giftaids }
  },

  POST: (call) => {
    const period = call.text('period') as GiftAid['period']
    // The cast above convinces only the compiler; this is the check at run time.
    if (!PERIODS.includes(period)) refuse('Unknown period')
    // The 0 is a filler that is split off again, so a held declaration keeps its id and a new one
    // gets its id from the table.
    const { id, ...declaration } = declared(0, call.me.id, call.text('fullname'), call.text('homeaddress'), {
      period,
    })
    const held = mine(call)
    // Overwriting keeps one declaration per member. It also resets `reviewed` and the timestamp,
    // so a changed declaration waits for review again.
    if (held) Object.assign(held, declaration)
    else declarations.add(declaration)
  },

  PATCH: (call) => {
    mustHave(call.me, 'GiftAid')
    const declaration = declarations.get(call.number('id')) ?? refuse('No such declaration')
    if (call.flag('deleted')) {
      declarations.delete(declaration.id)
      return
    }
    const fields = call.pick('period', 'fullname', 'homeaddress', 'postcode', 'housenameornumber')
    // A null leaves the held value alone. A new homeaddress doesn't recompute the postcode or
    // house number; those change only when they are sent themselves.
    const changes = Object.entries(fields).filter(([, value]) => value !== null)
    Object.assign(declaration, Object.fromEntries(changes), { reviewed: call.flag('reviewed') })
  },

  DELETE: (call) => void declarations.delete((mine(call) ?? refuse('There is no declaration.')).id),
})
