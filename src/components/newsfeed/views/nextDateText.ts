import type { HappeningDate } from '@/records/happening'
import { dayjs } from '@/utils/dates'

const DAY_AND_TIME = 'ddd, Do MMM HH:mm'

/** The first date that ends today or later, as a line of text. */
export function nextDateText(dates?: HappeningDate[] | null) {
  const next = dates?.find(({ end }) => dayjs().isSameOrBefore(end, 'day'))
  if (!next) return undefined
  const [start, end] = [dayjs(next.start), dayjs(next.end)]
  return `${start.format(DAY_AND_TIME)} - ${end.format(end.isSame(start, 'day') ? 'HH:mm' : DAY_AND_TIME)}`
}
