import { dayjs, isoDay } from '@/utils/dates'

export type PeriodKind = 'week' | 'month' | 'year' | 'custom'

/** Before this day nothing was counted. */
export const FIRST_DAY = '2015-08-24'

/** The last week, month or year up to this moment, or the days from one date to another, both whole. */
export function periodOf(kind: PeriodKind, from = '', to = '') {
  if (kind === 'custom') return { start: dayjs(from).toDate(), end: dayjs(to).endOf('day').toDate() }
  const now = dayjs()
  return { start: now.subtract(1, kind).toDate(), end: now.toDate() }
}

/** A period's first and last day. */
export const daysOf = ({ start, end }: { start: Date; end: Date }) => [isoDay(start), isoDay(end)] as const

export const dayAfter = (day: string) => (day ? isoDay(dayjs(day).add(1, 'day')) : undefined)
