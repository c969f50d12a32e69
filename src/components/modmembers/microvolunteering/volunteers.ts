import type { MicroVolunteering } from '@/records/microvolunteering'
import { dayjs } from '@/utils/dates'
import { latestFirst } from '@/utils/latestFirst'

export const PERIOD_DAYS = 90
const TOP = 10

export interface Volunteer {
  user: NonNullable<MicroVolunteering['user']>
  /** Newest first. */
  items: MicroVolunteering[]
}

/** Those who did the most tasks; of two with as many, the lower id comes first. */
export function topVolunteers(responses: MicroVolunteering[]): Volunteer[] {
  const volunteers = new Map<number, Volunteer>()
  for (const response of latestFirst(responses, 'timestamp')) {
    const { user } = response
    if (!user) continue
    if (!volunteers.has(user.id)) volunteers.set(user.id, { user, items: [] })
    volunteers.get(user.id)!.items.push(response)
  }
  return [...volunteers.values()]
    .sort((a, b) => b.items.length - a.items.length || a.user.id - b.user.id)
    .slice(0, TOP)
}

/** How often somebody agreed with the others; nothing when none of their tasks needed a consensus. */
export function accuracyOf(items: MicroVolunteering[]) {
  const right = items.filter((item) => item.score_positive).length
  const total = items.filter((item) => item.score_positive || item.score_negative).length
  return total ? { total, percentage: Math.round((100 * right) / total) } : undefined
}

/** The number of tasks on each day of the period, oldest first. */
export function activityOf(items: MicroVolunteering[]): [string, number][] {
  const dayOf = (time: string) => dayjs(time).startOf('day').valueOf()
  const today = dayjs().startOf('day')
  const days = Array.from({ length: PERIOD_DAYS + 1 }, (_, ago) => today.subtract(ago, 'day').valueOf())
  const counts = new Map(days.map((day) => [day, 0]))
  for (const day of items.map(({ timestamp }) => dayOf(timestamp)))
    counts.set(day, (counts.get(day) ?? 0) + 1)
  return [...counts].sort(([a], [b]) => a - b).map(([day, count]) => [dayjs(day).format('D MMM'), count])
}
