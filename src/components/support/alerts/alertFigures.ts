/*
 * Turns the statistics of one alert into two blocks for display, one for groups and one for
 * volunteers, each with a title, a sentence and two labelled counts.
 */
import type { AlertStats } from '@/records/alert'
import { plural } from '@/utils/plural'

const slices = (responded: number, silent: number): [string, number][] => [
  ['Responded', responded],
  ['No Response', silent],
]

/** How many groups and volunteers an alert went to, and how many of them responded. */
export function alertFigures({ sent, responses }: AlertStats) {
  const groups = responses.groups ?? []
  // A group counts once, however many of its summary entries say 'Reached', and one without a
  // summary counts as silent. Of 3 groups with 1 reached, the rows are 1 and 2.
  const reached = groups.filter(({ summary }) => summary?.some(({ rsp }) => rsp === 'Reached')).length

  return [
    {
      title: 'Group Stats',
      text: `Sent to ${plural(groups.length, 'group')}.`,
      rows: slices(reached, groups.length - reached),
    },
    {
      title: 'Volunteer Stats',
      text: `Sent to ${plural(sent.mods, 'volunteer')} via ${plural(sent.modemails, ['email address', 'email addresses'])}.`,
      rows: slices(responses.mods?.reached ?? 0, responses.mods?.none ?? 0),
    },
  ]
}
