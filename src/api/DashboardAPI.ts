import type { Dashboard, HeatPoint } from '@/records/statistics'
import { BaseAPI } from './BaseAPI'
import { listOf, payloadOf } from './payload'

export interface DashboardQuery {
  components: (keyof Dashboard)[]
  start: string
  end: string
  /** One group, else all of one's own, else the whole network. */
  group?: number | null
  allgroups?: boolean
  systemwide?: boolean
  grouptype?: 'Trovana'
  /** For graphs alone: the choice of groups as it was made, and how the days are put together. */
  suppliedgroup?: number | null
  units?: 'day' | 'week' | 'month' | 'year'
}

// The components that list figures by date. A figure without its date can't be placed in a chart.
const SERIES = [
  'Activity',
  'ActiveUsers',
  'ApprovedMemberCount',
  'ApprovedMessageCount',
  'Donations',
  'Replies',
  'Weight',
  'Outcomes',
  'OutcomesPerMonth',
] as const

export class DashboardAPI extends BaseAPI {
  async fetch(query: DashboardQuery): Promise<Dashboard> {
    const answer = await this.$get<{ dashboard?: Dashboard }>('/dashboard', query)
    const dashboard = answer.dashboard || payloadOf<Dashboard>(answer, 'components')
    for (const name of SERIES) {
      const figures = dashboard[name]
      if (Array.isArray(figures)) dashboard[name] = figures.filter(({ date }) => date)
    }
    return dashboard
  }

  async fetchHeatmap() {
    return listOf<HeatPoint>(await this.$get('/dashboard', { heatmap: true }), 'heatmap')
  }
}
