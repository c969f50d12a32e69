import { dayjs } from '@/utils/dates'

export type PeriodKind = 'week' | 'month' | 'year' | 'custom'

/** Before this day nothing was counted. */
export const FIRST_DAY = '2015-08-24'

/** A day as date fields hold it. */
export const textOf = (day: dayjs.ConfigType) => dayjs(day).format('YYYY-MM-DD')

/** The last week, month or year up to this moment, or the days from one date to another, both whole. */
export function periodOf(kind: PeriodKind, from = '', to = '') {
  if (kind === 'custom') return { start: dayjs(from).toDate(), end: dayjs(to).endOf('day').toDate() }
  const now = dayjs()
  return { start: now.subtract(1, kind).toDate(), end: now.toDate() }
}

/** A period's first and last day. */
export const daysOf = ({ start, end }: { start: Date; end: Date }) => [textOf(start), textOf(end)] as const

export const dayAfter = (day: string) => (day ? textOf(dayjs(day).add(1, 'day')) : undefined)
