import type { Figure } from '@/records/statistics'
import { dayjs } from '@/utils/dates'

export interface Period {
  start: Date
  end: Date
}

const dayOf = (time: Date | string) =>
  typeof time === 'string' ? time.slice(0, 10) : dayjs(time).format('YYYY-MM-DD')

/** The figures of a period's days, its first and its last one included. */
export function within(figures: Figure[], { start, end }: Period): Figure[] {
  const [first, last] = [dayOf(start), dayOf(end)]
  return figures.filter(({ date }) => dayOf(date) >= first && dayOf(date) <= last)
}
