import type { Authority, Dashboard, Figure } from '@/records/statistics'
import { dayjs } from '@/utils/dates'
import { dayOf, monthOf, totalOf, totalsBy } from '../figures'
import { impactOfKilograms } from '../impact'
import { monthsCovered, type Months } from './months'

type OverlappingGroup = Authority['groups'][number]

/** A community's own figures, before its overlap with the authority is applied. */
export interface Community extends OverlappingGroup {
  weights: Figure[]
  members: Figure[]
  gifts: Figure[]
  monthlyKilograms: number
}

export type Report = ReturnType<typeof buildReport>

export const communityOf = (group: OverlappingGroup, figures: Dashboard, months: Months): Community => ({
  ...group,
  weights: figures.Weight ?? [],
  members: figures.ApprovedMemberCount ?? [],
  gifts: figures.OutcomesPerMonth ?? [],
  monthlyKilograms: totalOf(figures.Weight ?? []) / monthsCovered(months),
})

/** Communities that only touch the area and add next to nothing are left out, except for the first. */
export const takesPart = ({ overlap, monthlyKilograms }: Community, index: number) =>
  index === 0 || overlap === 1 || monthlyKilograms * overlap > 1

/** The name of a community, starred if only a part of it counts. */
export const starredName = ({ namedisplay, overlap }: Community) =>
  overlap < 1 ? `${namedisplay} *` : namedisplay

const monthLabel = (month: string) => dayjs(month).format('MMM YY').toUpperCase()

/** Adds up the figures of an authority's communities, which must be in the server's order. */
export function buildReport(all: Community[], months: Months) {
  const communities = all.filter(takesPart).sort((a, b) => a.id - b.id)

  const weighted = (series: 'weights' | 'members' | 'gifts', round = (share: number) => share) =>
    communities.flatMap((community) =>
      community[series].map(({ date, count }) => ({ date, count: round(count * community.overlap) })),
    )
  const weights = weighted('weights')
  const gifts = weighted('gifts').filter(({ date }) => date >= months.first && monthOf(date) <= months.last)
  const membersByDay = totalsBy(dayOf, weighted('members', Math.round))
  const kilograms = totalOf(weights)

  return {
    months,
    communities,
    membersByDay,
    weightByMonth: totalsBy(monthOf, weights),
    giftsByMonth: totalsBy(monthOf, gifts),
    impact: {
      ...impactOfKilograms(kilograms),
      totalWeight: Math.round(kilograms / 100) / 10,
      totalGifts: Math.round(totalOf(gifts)),
      totalMembers: [...membersByDay.values()].at(-1) ?? 0,
      groupCount: communities.length,
      range: `${monthLabel(months.first)} - ${monthLabel(months.last)}`,
      end: monthLabel(months.last),
    },
  }
}
