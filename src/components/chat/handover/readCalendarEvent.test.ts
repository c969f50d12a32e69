/*
 * Feeds small calendar texts to the parser and checks times, text fields and the refusal of an
 * event without a start.
 */
import { expect, it } from 'vitest'
import { readCalendarEvent } from './readCalendarEvent'

const ics = (...lines: string[]) =>
  ['BEGIN:VCALENDAR', 'BEGIN:VEVENT', ...lines, 'END:VEVENT', 'END:VCALENDAR'].join('\r\n')

// London is level with UTC in March and an hour ahead in July, so 14:30 there becomes 13:30Z. A
// trailing Z is already UTC.
it.each([
  ['DTSTART;TZID=Europe/London:20240305T143000', '2024-03-05T14:30:00Z'],
  ['DTSTART;TZID=Europe/London:20240705T143000', '2024-07-05T13:30:00Z'],
  ['DTSTART:20240705T143000Z', '2024-07-05T14:30:00Z'],
])('reads %s', (line, time) => {
  const { start, end } = readCalendarEvent(ics(line))
  expect(start).toEqual(new Date(time))
  expect(+end - +start).toBe(300_000)
})

it('unfolds lines and undoes escapes', () => {
  // A leading space continues the line before, so 'sh' and ' ade' join to 'shade'.
  const event = readCalendarEvent(
    ics('DTSTART:20240705T143000Z', 'SUMMARY:Lamp\\, sh', ' ade', 'DESCRIPTION:a\\nb\\; c'),
  )
  expect(event).toMatchObject({ title: 'Lamp, shade', description: 'a\nb; c' })
})

it('refuses an event without a start', () => {
  expect(() => readCalendarEvent(ics('SUMMARY:Lamp'))).toThrow('no time')
})
