/*
 * Derives a community page's impact and chart rows from one dashboard answer. Missing components
 * become empty lists or zeros, so a partial answer still gives every field.
 */
import type { ChartProps } from '@/components/widgets/chart/chart'
import type { Dashboard, OutcomeCount } from '@/records/statistics'
import { dayOf, lastWholeMonths, monthOf, monthRows, totalOf, totalsBy, within } from '../figures'
import { impactOf } from '../impact'

/** The percentages of posts that succeeded and that were withdrawn. None without any outcomes. */
function outcomeRows(outcomes: OutcomeCount[], success: 'Taken' | 'Received'): ChartProps['rows'] {
  // Covers every outcome, including ones that aren't shown, so the two percentages need not add up
  // to 100.
  const total = totalOf(outcomes)
  if (!total) return []
  return [success, 'Withdrawn'].map((name) => {
    const count = outcomes.findLast(({ outcome }) => outcome === name)?.count ?? 0
    return [name, Math.round((100 * count) / total)]
  })
}

/** What the statistics page of a community, or of the network, shows. */
export function communityFigures(dashboard: Dashboard, now = new Date()) {
  const { MessageBreakdown, Outcomes } = dashboard
  // A plain list isn't split into offers and wanteds, so it yields no percentages.
  const outcomes = Array.isArray(Outcomes) ? undefined : Outcomes
  const weights = dashboard.Weight ?? []
  const balance: ChartProps['rows'] = [
    ['Offer', MessageBreakdown?.Offer ?? 0],
    ['Wanted', MessageBreakdown?.Wanted ?? 0],
  ]
  // Only the impact is cut to twelve months; the weights chart takes all that was fetched.
  return {
    impact: impactOf(within(weights, lastWholeMonths(12, now))),
    balance,
    offers: outcomeRows(outcomes?.Offer ?? [], 'Taken'),
    wanteds: outcomeRows(outcomes?.Wanted ?? [], 'Received'),
    weights: monthRows(totalsBy(monthOf, weights)),
    members: [...totalsBy(dayOf, dashboard.ApprovedMemberCount ?? [])],
  }
}
