/*
 * Lays out a report as text cells for two tables that share the same three months. `authorityRows`
 * reads the totals that `buildReport` has already weighted by overlap, while `communityRow` goes
 * back to each community's own figures. Missing values stay undefined through the arithmetic and
 * become a dash or a gap only when formatted.
 */
import { compareNames } from '@/utils/compareNames'
import { dayjs } from '@/utils/dates'
import { monthOf, sum, totalOf } from '../figures'
import { impactOfKilograms } from '../impact'
import { last3Months } from './months'
import { starredName, type Community, type Report } from './report'

/** The network's average, since many people belong to several communities. */
const INDIVIDUALS_PER_MEMBERSHIP = 0.705

/** A figure for each month; undefined where the data has none. */
type Monthly = (number | undefined)[]

const convert = (values: Monthly, to: (value: number) => number): Monthly =>
  values.map((value) => (value === undefined ? undefined : to(value)))
const total = (values: Monthly) => sum(values.map((value) => value ?? 0))
/**
 * Also trims the tails that adding decimals leaves: 0.1 + 0.2 becomes 0.3.
 */
const toHundredths = (value: number) => Math.round(value * 100) / 100
const whole = (value?: number) => (value === undefined ? '' : Math.round(value).toLocaleString())
/**
 * Zero gets a dash too, unlike in `whole`, which leaves a gap only for undefined.
 */
const wholeOrDash = (value?: number) => (value ? whole(value) : '-')

function authorityRows({ membersByDay, weightByMonth, giftsByMonth }: Report, months: string[]) {
  // Needs a figure for the very first day of the month; a later one doesn't stand in for it.
  const members = months.map((month) => membersByDay.get(`${month}-01`))
  const kilograms = convert(
    months.map((month) => weightByMonth.get(month)),
    Math.round,
  )
  const gifts = convert(
    months.map((month) => giftsByMonth.get(month)),
    Math.round,
  )
  // Starts from the rounded kilograms that the table shows: 1,234 gives 0.63 tonnes.
  const co2 = convert(kilograms, (value) => toHundredths(impactOfKilograms(value).totalCO2))
  const benefit = convert(kilograms, (value) => Math.round(impactOfKilograms(value).totalBenefit))

  const withLatest = (values: Monthly) => [...values, values.at(-1)].map(wholeOrDash)
  // The total adds the rounded months, so it agrees with the cells beside it, and is written as 0
  // when there are none.
  const withTotal = (values: Monthly) => [...values.map(wholeOrDash), whole(total(values))]
  return {
    Memberships: withLatest(members),
    Individuals: withLatest(convert(members, (value) => value * INDIVIDUALS_PER_MEMBERSHIP)),
    'Kilograms reused': withTotal(kilograms),
    'CO2 saved (tonnes)': [...co2, toHundredths(total(co2))].map((value) => String(value ?? '-')),
    'Benefit (£)': withTotal(benefit),
    Gifts: withTotal(gifts),
  }
}

/**
 * Overlap isn't applied here: a starred community shows its full numbers.
 */
function communityRow(community: Community, months: string[]) {
  // `findLast` goes by position, so the latest figure is found only if the list runs from oldest
  // to newest.
  const members = months.map((month) => {
    const latest = community.members.findLast(({ date }) => monthOf(date) === month)
    return latest && Number(latest.count)
  })
  // The change spans the first and third months, whatever the second holds, and is left blank if
  // either end is missing.
  const [first, , last] = members
  const change = first === undefined || last === undefined ? undefined : last - first
  // A month without weights sums to 0, so the row below checks the whole list to tell "none that
  // month" from "no data".
  const kilograms = months.map((month) =>
    Math.round(totalOf(community.weights.filter(({ date }) => monthOf(date) === month))),
  )
  return {
    id: community.id,
    name: starredName(community),
    members: [...members, change].map(whole),
    kilograms: [...kilograms, sum(kilograms)].map((value) => (community.weights.length ? whole(value) : '')),
  }
}

/** The cells of the two tables about the last three complete months. */
export function reportTables(report: Report, now = new Date()) {
  const months = last3Months(report.months, now)
  return {
    labels: months.map((month) => dayjs(month).format('MMM-YY')),
    authority: authorityRows(report, months),
    communities: [...report.communities]
      .sort((a, b) => compareNames(a.namedisplay, b.namedisplay))
      .map((community) => communityRow(community, months)),
  }
}
