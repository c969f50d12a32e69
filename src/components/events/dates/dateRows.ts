import type { HappeningDate } from '@/records/happening'
import { dayjs } from '@/utils/dates'

const MIN_DURATION_MINUTES = 30

/** A date while it is edited. It keeps the server's `string` only until it is changed. */
export interface DateRow extends HappeningDate {
  uniqueid: number
  start: Date | null
  end: Date | null
}

let lastId = 0

const toDate = (time?: HappeningDate['start']) => (time ? new Date(time) : null)

/** The row for a stored date, or an empty one. */
export const dateRow = (date?: HappeningDate): DateRow => ({
  ...date,
  uniqueid: ++lastId,
  start: toDate(date?.start),
  end: toDate(date?.end),
})

export const isComplete = ({ start, end }: DateRow) => !!start && !!end

export const isLong = ({ start, end }: DateRow) => dayjs(end).diff(start, 'day') > 0

/** Where the end goes when the start moves: along with it, or by whole days if it lasts a day or longer. */
export function endAfterMove(row: DateRow, newStart: Date | null, long = isLong(row)): Date | null {
  const { start, end } = row
  if (!newStart) return null
  if (!start || !end) return end
  if (!long) return new Date(Number(end) + Number(newStart) - Number(start))
  return dayjs(end).add(dayjs(newStart).diff(start, 'day'), 'day').toDate()
}

/** The moments between which a row that begins at `start` may end. */
export function endLimits(start: Date | null, maxDurationDays?: number) {
  if (!start) return {}
  const lastDay = maxDurationDays ? dayjs(start).add(maxDurationDays - 1, 'day') : undefined
  return {
    earliest: dayjs(start).add(MIN_DURATION_MINUTES, 'minute').toDate(),
    latest: lastDay?.endOf('day').toDate(),
  }
}

/** Why a row can't be saved. An empty row is left out, and a stored one may stay as it is. */
export function rowProblem(row: DateRow, maxDurationDays?: number): string | undefined {
  const { start, end } = row
  if (!start && !end) return undefined
  if (!start || !end) return 'Please give both a start and an end.'
  if (end <= start) return 'The end must be after the start.'
  if (row.string) return undefined

  // Days can be typed, and not every phone's calendar keeps to the limits that it is given.
  const { earliest, latest } = endLimits(start, maxDurationDays)
  if (earliest && end < earliest) return `It must last at least ${MIN_DURATION_MINUTES} minutes.`
  if (latest && end > latest) return `It can't last more than ${maxDurationDays} days.`
  // A stored date that has begun can still be extended.
  if (dayjs().isAfter(row.id ? end : start, 'day')) return "Please choose a day that isn't in the past."
}
