/*
 * Lists short links, shows one in detail and adds new ones for groups. Links are stored with a
 * count for each day they were followed, while the total of clicks and the full address are worked
 * out for each answer. Only the answer for a single id carries the daily history.
 */
import type { Shortlink } from '../../src/records/shortlink'
import { groups } from '../data/groups'
import { ago, now, Table } from '../data/network'
import { open, refuse, resource, type Call } from '../server/server'

type Link = Omit<Shortlink, 'nameshort' | 'url' | 'clicks' | 'clickhistory'> & {
  groupid?: number
  /** Where it leads, unless to a community. */
  address?: string
  /** The days on which it was followed, and how often. */
  history: { date: string; count: number }[]
}

const day = (days: number) => ago({ days }).slice(0, 10)

/**
 * The formula in the first link gives the counts 4, 9, 5, 10, 6, 11 and 7, which `record` adds up
 * to 52 clicks.
 */
const links = new Table<Link>(() => [
  {
    id: 1,
    name: 'ashcombe',
    type: 'Group',
    groupid: 1,
    created: ago({ days: 700 }),
    history: [400, 300, 200, 100, 50, 20, 3].map((days, n) => ({
      date: day(days),
      count: 4 + ((n * 5) % 9),
    })),
  },
  { id: 2, name: 'ashfair', type: 'Group', groupid: 1, created: ago({ days: 4 }), history: [] },
  {
    id: 3,
    name: 'birchley',
    type: 'Group',
    groupid: 2,
    created: ago({ days: 90 }),
    history: [{ date: day(8), count: 1 }],
  },
  {
    id: 4,
    name: 'A4Poster',
    type: 'Other',
    address: '/posters/A4.jpg',
    created: ago({ days: 900 }),
    history: [{ date: day(30), count: 12 }],
  },
])

/**
 * A link with its own address leads there, as `A4Poster` does to `/posters/A4.jpg`; the others
 * lead to `/explore/` and the short name of their group.
 */
const record = ({ groupid, address, history, ...link }: Link, { origin }: Call): Shortlink => {
  const nameshort = groups.get(groupid)?.nameshort
  return {
    ...link,
    nameshort,
    url: origin + (address ?? `/explore/${nameshort}`),
    clicks: history.reduce((sum, { count }) => sum + count, 0),
  }
}

const LONGEST = 30

resource('/shortlink', {
  GET: open((call) => {
    if (call.has('id')) {
      const link = links.get(call.number('id')) ?? refuse('No such shortlink')
      return { shortlink: { ...record(link, call), clickhistory: link.history } }
    }
    const asked = call.optionalNumber('groupid')
    const found = links.where(({ groupid }) => !asked || groupid === asked)
    return { shortlinks: found.map((link) => record(link, call)) }
  }),

  POST: (call) => {
    const name = call.text('name')
    const { id: groupid } = groups.get(call.number('groupid')) ?? refuse('No such group')
    if (name.length > LONGEST) refuse('Please choose a shorter name.')
    // Case doesn't count: `Ashfair` is refused while `ashfair` exists.
    if (links.find((link) => link.name.toLowerCase() === name.toLowerCase())) {
      refuse('Somebody has taken this name already.')
    }
    return { id: links.add({ name, type: 'Group', groupid, created: now(), history: [] }).id }
  },
})
