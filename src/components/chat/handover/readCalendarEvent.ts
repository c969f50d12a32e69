import timezone from 'dayjs/plugin/timezone'
import utc from 'dayjs/plugin/utc'
import ICAL from 'ical.js'
import { dayjs } from '@/utils/dates'

dayjs.extend(utc)
dayjs.extend(timezone)

const DURATION_MINUTES = 5

/** Reads a hand-over from its iCalendar text. Throws when the text has no start. */
export function readCalendarEvent(ics: string) {
  const event = ICAL.Component.fromString(ics).getFirstSubcomponent('vevent')
  const dtstart = event?.getFirstProperty('dtstart')
  if (!event || !dtstart) throw new Error('This handover has no time.')

  // The text names its time zone without defining it, so the parser can't apply it.
  const time = String(dtstart.getFirstValue())
  const zone = dtstart.getFirstParameter('tzid')
  const start = zone && !time.endsWith('Z') ? dayjs.tz(time, zone).toDate() : new Date(time)

  return {
    title: String(event.getFirstPropertyValue('summary') ?? ''),
    description: String(event.getFirstPropertyValue('description') ?? ''),
    start,
    end: dayjs(start).add(DURATION_MINUTES, 'minute').toDate(),
  }
}
