import { dayjs } from '@/utils/dates'

const DAY_OF_WEEK = 4
const START = '1400'
const END = '1700'

export type Meeting = { state: 'now' } | { state: 'today' } | { state: 'later'; next: Date }

/** The notice about the volunteers' weekly meeting, Thursdays from 2pm to 5pm. */
export function meetingAt(time: Date): Meeting {
  const now = dayjs(time)
  const clock = now.format('HHmm')
  if (now.day() === DAY_OF_WEEK) {
    if (clock < START) return { state: 'today' }
    if (clock <= END) return { state: 'now' }
  }
  const week = now.day() < DAY_OF_WEEK ? 0 : 7
  return { state: 'later', next: now.day(DAY_OF_WEEK + week).toDate() }
}
