/*
 * Keeps the handovers that two members arrange, and gives each of them a calendar entry for it. A
 * request to change or delete a handover passes through `mine`, which finds it and turns away
 * anybody who is not one of the pair. The calendar text is built on each GET and not stored, so it
 * follows a new time or a new name.
 */
import { ago, Table } from '../data/network'
import { people } from '../data/people'
import { deny, refuse, resource, type Call } from '../server/server'

interface StoredTryst {
  id: number
  user1: number
  user2: number
  arrangedfor: string
  /** What each of the two has said since about the time. */
  answers: Record<number, 'confirmed' | 'declined'>
}

const onTheHour = (time: string) => new Date(new Date(time).setUTCMinutes(0, 0, 0)).toISOString()

const trysts = new Table<StoredTryst>(() => [
  { id: 1, user1: 5, user2: 9, arrangedfor: onTheHour(ago({ days: -1 })), answers: {} },
  { id: 2, user1: 27, user2: 5, arrangedfor: onTheHour(ago({ hours: -4 })), answers: {} },
])

/**
 * Works on both forms that `startOf` passes in: `09:05:00.000Z` becomes `090500Z`, and the Swedish
 * `09:05:00` becomes `090500`, without the Z that would mean universal time.
 */
const digits = (time: string) => time.replace(/[-:]|\.\d+/g, '').replace(' ', 'T')

/** The two forms that calendars use: the clocks in London, or universal time. */
const startOf = ({ id, arrangedfor }: StoredTryst) =>
  id % 2
    ? `;TZID=Europe/London:${digits(new Date(arrangedfor).toLocaleString('sv-SE', { timeZone: 'Europe/London' }))}`
    : `:${digits(new Date(arrangedfor).toISOString())}`

/** Folds long lines, as the calendar format requires. */
const fold = (line: string) => line.replace(/(.{74})(?=.)/g, '$1\r\n ')

function icsOf(tryst: StoredTryst, other: string) {
  return [
    'BEGIN:VCALENDAR',
    'VERSION:2.0',
    'PRODID:-//Trovana//Handover//EN',
    'BEGIN:VEVENT',
    `UID:handover-${tryst.id}@sandbox.test`,
    `DTSTAMP:${digits(new Date().toISOString())}`,
    `DTSTART${startOf(tryst)}`,
    `SUMMARY:Trovana handover: ${other}`,
    `DESCRIPTION:You are meeting ${other} to hand something over.\\nIf the time no longer suits\\, please tell them in your chat\\; they may be waiting.`,
    'END:VEVENT',
    'END:VCALENDAR',
  ]
    .map(fold)
    .join('\r\n')
}

function mine(call: Call): StoredTryst {
  const tryst = trysts.get(call.number('id')) ?? refuse('No such handover')
  return [tryst.user1, tryst.user2].includes(call.me.id) ? tryst : deny()
}

function timeOf(call: Call) {
  const time = new Date(call.text('arrangedfor'))
  // `toISOString` throws on an invalid date, which the server would answer with code 500, so the
  // check comes first.
  return Number.isNaN(time.getTime()) ? refuse('Unknown time') : time.toISOString()
}

resource('/tryst', {
  GET: ({ me }) => ({
    trysts: trysts
      .where(({ user1, user2 }) => user1 === me.id || user2 === me.id)
      .map((tryst) => {
        const { id, user1, user2, arrangedfor } = tryst
        const other = people.get(user1 === me.id ? user2 : user1)?.displayname ?? 'Deleted User'
        return { id, user1, user2, arrangedfor, ics: icsOf(tryst, other) }
      }),
  }),

  PUT: (call) => {
    const [user1, user2] = [call.number('user1'), call.number('user2')]
    if (user1 !== call.me.id) deny()
    if (!people.get(user2) || user2 === user1) refuse('No such member')
    return { id: trysts.add({ user1, user2, arrangedfor: timeOf(call), answers: {} }).id }
  },

  // A new time clears the answers, since they were about the old one. Both helpers run before the
  // assignment, so a refusal changes nothing.
  PATCH: (call) => void Object.assign(mine(call), { arrangedfor: timeOf(call), answers: {} }),

  POST: (call) => {
    const tryst = mine(call)
    if (!call.flag('confirm') && !call.flag('decline')) refuse('Missing confirm')
    // Confirming wins when both flags are sent. The answer is stored under the member's id, so a
    // later one replaces it.
    tryst.answers[call.me.id] = call.flag('confirm') ? 'confirmed' : 'declined'
  },

  DELETE: (call) => void trysts.delete(mine(call).id),
})
