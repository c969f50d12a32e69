// Generated daily statistics, the same at every start.
import type { Figure } from '../../src/records/statistics'
import { groups } from './groups'
import { ago, MS_PER_DAY } from './network'

const MONTHS = 13

/** One group has no figures, and one always has one post a day. */
const SILENT = 6
const STEADY = 4

/** A repeatable pseudo-random number between 0 and 1. */
export function chance(seed: number) {
  const value = Math.sin(seed * 12.9898) * 43_758.5453
  return value - Math.floor(value)
}

/** Whether a group was added while the network runs. Those have no figures either. */
const isNew = (groupid: number) => groups.get(groupid)!.founded! > ago({ days: 31 * MONTHS })

const sizeOf = (groupid: number) => 3 + ((groupid * 7) % 17)

/** The posts of a group on a day: more of them at weekends, and in spring. */
function postsOn(groupid: number, day: number): number {
  if (groupid === STEADY) return 1
  const season = 1 + 0.25 * Math.sin(((day % 365) / 365) * 2 * Math.PI)
  const weekend = [2, 3].includes(day % 7) ? 1.4 : 1
  return Math.round(sizeOf(groupid) * season * weekend * (0.6 + 0.8 * chance(groupid * 991 + day)))
}

const membersOn = (groupid: number, day: number) =>
  Math.round(sizeOf(groupid) * (320 + 0.09 * (day - 19_000)))

const repliesOn = (groupid: number, day: number) => Math.round(postsOn(groupid, day) * (2 + 2 * chance(day)))

const successesOn = (groupid: number, day: number) => Math.round(postsOn(groupid, day) * 0.55)

const measures = {
  ApprovedMessageCount: postsOn,
  Replies: repliesOn,
  Activity: (groupid: number, day: number) => postsOn(groupid, day) + repliesOn(groupid, day),
  Outcomes: successesOn,
  Weight: (groupid: number, day: number) => successesOn(groupid, day) * (4 + 9 * chance(day + 5)),
  Donations: (groupid: number, day: number) => (chance(groupid + day) > 0.8 ? 5 * (1 + (day % 4)) : 0),
  ApprovedMemberCount: membersOn,
  ActiveUsers: (groupid: number, day: number) =>
    Math.round(membersOn(groupid, day) * (0.1 + 0.03 * chance(day))),
}

export interface Period {
  start: string
  /** The end of the period, exclusive. */
  end: string
}

const textOf = (day: number) => new Date(day * MS_PER_DAY).toISOString().slice(0, 10)

function daysOf({ start, end }: Period): number[] {
  const today = new Date()
  const oldest = Date.UTC(today.getUTCFullYear(), today.getUTCMonth() - MONTHS, 1)
  const first = Math.ceil(Math.max(Date.parse(start), oldest) / MS_PER_DAY)
  const last = Math.ceil(Math.min(Date.parse(end), today.getTime()) / MS_PER_DAY)
  return Array.from({ length: Math.max(0, last - first) }, (_, n) => first + n)
}

/** One figure for each day, over all the groups. */
export function series(name: keyof typeof measures, groupids: number[], period: Period) {
  const counted = groupids.filter((id) => id !== SILENT && !isNew(id))
  if (!counted.length) return []
  return daysOf(period).map((day) => {
    const count = counted.reduce((sum, id) => sum + measures[name](id, day), 0)
    return { date: textOf(day), count: Math.round(count * 10) / 10 }
  })
}

export const total = (figures: { count: number }[]) =>
  Math.round(figures.reduce((sum, { count }) => sum + count, 0))

export function byMonth(figures: { date: string; count: number }[]): Figure[] {
  const months = new Map<string, number>()
  for (const { date, count } of figures) {
    const month = date.slice(0, 7)
    months.set(month, (months.get(month) ?? 0) + count)
  }
  return [...months].map(([date, count]) => ({ date, count }))
}

/** The real server sends some counts as strings, which the app reads as numbers. */
export const asText = (count: number) => String(count) as unknown as number

export const asTexts = (figures: Figure[]): Figure[] =>
  figures.map(({ date, count }) => ({ date, count: asText(count) }))
