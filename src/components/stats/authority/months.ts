import { dayjs } from '@/utils/dates'
import { dayOf, lastWholeMonths, monthOf, type Period } from '../figures'

/** The first and the last month of a report, as YYYY-MM. */
export interface Months {
  first: string
  last: string
}

const FORMAT = 'YYYY-MM'

export function lastTwelveMonths(): Months {
  const { start, end } = lastWholeMonths(12)
  return { first: monthOf(dayOf(start)), last: monthOf(dayOf(end)) }
}

/** Why no report can be made for these months, if so. */
export function problemWith({ first, last }: Months) {
  if (![first, last].every((month) => dayjs(month, FORMAT, true).isValid())) {
    return 'Please choose a first and a last month, such as 2024-03.'
  }
  return last < first ? "The last month can't be before the first." : undefined
}

export const periodOf = ({ first, last }: Months): Period => ({
  start: dayjs(first).toDate(),
  end: dayjs(last).endOf('month').toDate(),
})

export const monthsCovered = ({ first, last }: Months) => dayjs(last).diff(first, 'month') + 1

/** The last three complete months up to the end of the report, oldest first. */
export function last3Months({ last }: Months, now: Date) {
  const end = dayjs(last).isBefore(now, 'month') ? dayjs(last) : dayjs(now).subtract(1, 'month')
  return [2, 1, 0].map((back) => end.subtract(back, 'month').format(FORMAT))
}
