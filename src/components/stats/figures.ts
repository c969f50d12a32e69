import type { Figure } from '@/records/statistics'
import { dayjs, isoDay } from '@/utils/dates'

export interface Period {
  start: Date
  end: Date
}

export const dayOf = (time: Date | string) => (typeof time === 'string' ? time.slice(0, 10) : isoDay(time))

/** The figures of a period's days, its first and its last one included. */
export function within(figures: Figure[], { start, end }: Period): Figure[] {
  const [first, last] = [dayOf(start), dayOf(end)]
  return figures.filter(({ date }) => dayOf(date) >= first && dayOf(date) <= last)
}

export const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)

export const totalOf = (figures: Pick<Figure, 'count'>[]) => sum(figures.map(({ count }) => count))

/** The month of a date, as YYYY-MM. */
export const monthOf = (date: string) => date.slice(0, 7)

/** Adds up the counts of the dates that share a key, in the order of the keys. */
export function totalsBy(keyOf: (date: string) => string, figures: Figure[]) {
  const totals = new Map<string, number>()
  for (const { date, count } of figures) {
    const key = keyOf(date)
    totals.set(key, (totals.get(key) ?? 0) + count)
  }
  return new Map([...totals].sort(([a], [b]) => (a < b ? -1 : 1)))
}

/** A chart's rows from totals by month. */
export const monthRows = (totals: Map<string, number>): [string, number][] =>
  [...totals].map(([month, total]) => [dayjs(month).format('MMM YYYY'), Math.round(total)])

/** The whole months before the current one. */
export function lastWholeMonths(count: number, now = new Date()): Period {
  const thisMonth = dayjs(now).startOf('month')
  return { start: thisMonth.subtract(count, 'month').toDate(), end: thisMonth.subtract(1, 'ms').toDate() }
}

/** A period as the server takes it: `end` is the first day that is left out. */
export const daysQuery = ({ start, end }: Period) => ({
  start: dayOf(start),
  end: dayOf(dayjs(end).add(1, 'day').toDate()),
})
