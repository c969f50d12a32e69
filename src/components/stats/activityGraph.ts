/*
 * Turns the statistics dashboard into the points of one selectable graph. A screen picks an entry
 * that `graphsFor` lets through, asks the server for what `componentsOf` names, and passes the
 * answer to `rowsOf` with units such as those from `unitsFor`. `rowsOf` gets the daily series from
 * `seriesOf`, drops days outside the period and sums the rest by day, week, month or year.
 * `isEstimated` steers both the request and the reading of the answer, so the two stay in step.
 */
import type { Dashboard, Figure } from '@/records/statistics'
import { dayjs } from '@/utils/dates'
import { dayOf, within, type Period } from './figures'

/**
 * Apart from `week`, these are passed straight to dayjs as the unit for `startOf`.
 */
export type Units = 'day' | 'week' | 'month' | 'year'

/**
 * Except for `Offers` and `Wanteds`, each name is also used as the key of its figures in the
 * dashboard. Casts hide this from the type checker, so a new name has to match its key exactly.
 */
export type GraphType =
  | 'Activity'
  | 'ApprovedMessageCount'
  | 'Outcomes'
  | 'Offers'
  | 'Wanteds'
  | 'Weight'
  | 'ApprovedMemberCount'
  | 'ActiveUsers'
  | 'Replies'
  | 'Donations'

/** Graphs that a screen can add to the basic ones. */
export interface Extras {
  offers?: boolean
  wanteds?: boolean
  weights?: boolean
  /**
   * Switches on the `Outcomes` graph.
   */
  successful?: boolean
  donations?: boolean
  activeusers?: boolean
  approvedmembers?: boolean
}

interface Graph {
  value: GraphType
  text: string
  title: string
  help: string
  /**
   * The flag that a screen must set for this graph to be offered. Without one, the graph is
   * offered on every screen.
   */
  extra?: keyof Extras
  /** Daily head counts, which can't be summed over days or communities without counting people twice. */
  people?: boolean
}

/**
 * Supplies only the help text. The graphs that use it have to be the ones that `isEstimated` picks
 * out.
 */
const estimated = (words: string) =>
  `${words}. This is estimated from the message total and the split by type across the whole period.`

/**
 * The tuple type promises at least one entry, so the first can be used without a check for
 * undefined. `graphsFor` keeps this order.
 */
export const GRAPHS: [Graph, ...Graph[]] = [
  {
    value: 'Activity',
    text: 'Activity',
    title: 'Activity',
    help: 'This includes people OFFERing something, posting a WANTED for something, or replying to an OFFER/WANTED.',
  },
  {
    value: 'ApprovedMessageCount',
    text: 'OFFERS+WANTEDs',
    title: 'OFFERs and WANTED',
    help: 'This includes people OFFERing something or posting a WANTED for something.',
  },
  {
    value: 'Outcomes',
    text: 'Successful posts',
    title: 'Successful',
    help: 'These are the posts marked as TAKEN/RECEIVED.',
    extra: 'successful',
  },
  {
    value: 'Offers',
    text: 'Just OFFERs',
    title: 'OFFERs only',
    help: estimated('Just OFFERs'),
    extra: 'offers',
  },
  {
    value: 'Wanteds',
    text: 'Just WANTEDs',
    title: 'WANTEDs only',
    help: estimated('Just WANTEDs'),
    extra: 'wanteds',
  },
  {
    value: 'Weight',
    text: 'Weight estimates',
    title: 'Weights',
    help: 'These are weight estimates based on the items which we know are TAKEN/RECEIVED.',
    extra: 'weights',
  },
  {
    value: 'ApprovedMemberCount',
    text: 'Trovanars',
    title: 'Trovanars',
    help: 'This is the number of trovanars who were members on that day.',
    extra: 'approvedmembers',
    people: true,
  },
  {
    value: 'ActiveUsers',
    text: 'Active Trovanars',
    title: 'Active trovanars',
    help: "This is the number of trovanars active in the 30 days before each date. Only available for individual communities at the moment; if you add up across communities you'll get the wrong number because the same trovanar might be active on multiple communities. Data valid from around the start of September 2020. Only includes trovanars who logged in.",
    extra: 'activeusers',
    people: true,
  },
  {
    value: 'Replies',
    text: 'Replies',
    title: 'Replies',
    help: 'This includes people replying to an OFFER or a WANTED.',
  },
  {
    value: 'Donations',
    text: 'PayPal Donations',
    title: 'PayPal Donations',
    help: 'These are donations received via PayPal.',
    extra: 'donations',
  },
]

/**
 * Both conditions must hold: a head count needs its flag as well as a community. An id of null,
 * undefined or 0 means no single community, which hides the head counts.
 */
export const graphsFor = (extras: Extras, groupid?: number | null) =>
  GRAPHS.filter(({ extra, people }) => (!extra || extras[extra]) && (!people || !!groupid))

const isEstimated = (type: GraphType) => type === 'Offers' || type === 'Wanteds'

/** What to ask the server for. */
export const componentsOf = (type: GraphType): (keyof Dashboard)[] =>
  isEstimated(type) ? ['ApprovedMessageCount', 'MessageBreakdown'] : [type as keyof Dashboard]

/** Few enough bars to be told apart, and enough of them to show a trend. */
export function unitsFor({ start, end }: Period): Units {
  // Counts full days between the two midnights, so the last day, a millisecond short, is dropped:
  // 1 to 31 January gives 30 and is still drawn by day, while 1 January to 1 February gives 31 and
  // is drawn by week.
  const days = dayjs(end).endOf('day').diff(dayjs(start).startOf('day'), 'day')
  if (days < 31) return 'day'
  if (days < 93) return 'week'
  return days < 730 ? 'month' : 'year'
}

function seriesOf(type: GraphType, figures: Dashboard): Figure[] {
  // The cast only satisfies the types; the key that is read is the graph's own name. A missing
  // component gives an empty graph.
  if (!isEstimated(type)) return (figures[type as 'Activity'] ?? []) as Figure[]
  const offers = figures.MessageBreakdown?.Offer ?? 0
  const wanteds = figures.MessageBreakdown?.Wanted ?? 0
  // With 30 offers and 10 wanteds, the share is 0.75 for `Offers` and 0.25 for `Wanteds`. The `||
  // 1` applies to the sum, so without any posts the share is 0 and not NaN.
  const share = (type === 'Offers' ? offers : wanteds) / (offers + wanteds || 1)
  // The product is left as a fraction for `rowsOf` to round after adding up. Ten days of one post
  // at a share of 0.3 then make 3, where rounding each day would make 0.
  return (figures.ApprovedMessageCount ?? []).map(({ date, count }) => ({
    date,
    count: Math.round(count) * share,
  }))
}

// Weeks begin on Monday.
const firstDayOf = (date: string, units: Units) => {
  const day = dayjs(dayOf(date))
  // dayjs numbers Sunday as 0, so the remainder is the number of days since Monday: 0 for a
  // Monday, 6 for a Sunday. Sunday 3 March 2024 therefore belongs to the week of 26 February.
  return units === 'week' ? day.subtract((day.day() + 6) % 7, 'day') : day.startOf(units)
}

/**
 * Square brackets keep dayjs from reading the letters in them as format codes.
 */
const LABELS: Record<Units, string> = {
  day: 'DD MMM YYYY',
  week: '[w/c] DD-MMM',
  month: 'MMM YYYY',
  year: 'YYYY',
}

/** The graph's points: a label and a count for each day, week, month or year. */
export function rowsOf(
  type: GraphType,
  figures: Dashboard,
  period: Period,
  units: Units,
): [string, number][] {
  // Keyed by the time at which each unit starts, not by label, since week labels carry no year and
  // could coincide.
  const sums = new Map<number, number>()
  for (const { date, count } of within(seriesOf(type, figures), period)) {
    const first = firstDayOf(date, units).valueOf()
    sums.set(first, (sums.get(first) ?? 0) + count)
  }
  // A Map keeps the order of insertion, so the points follow the order of the figures. Units
  // without any figure get no point, not a zero.
  return [...sums].map(([first, sum]) => [dayjs(first).format(LABELS[units]), Math.round(sum)])
}
