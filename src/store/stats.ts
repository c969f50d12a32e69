/*
 * Fetches a fixed set of dashboard figures and hands them out by name. Whoever switches to another
 * group or period calls `clear` before `fetch`: it empties the figures and starts a new count, by
 * which `fetch` recognises answers to earlier questions.
 */
import { defineStore } from 'pinia'
import type { DashboardQuery } from '@/api/DashboardAPI'
import type { Dashboard, HeatPoint, OutcomeBreakdown } from '@/records/statistics'
import { RequestCounter } from './cache'

export interface Statistics extends Omit<Dashboard, 'Outcomes'> {
  Outcomes?: OutcomeBreakdown
  Heatmap?: HeatPoint[]
}

const COMPONENTS: DashboardQuery['components'] = [
  'Weight',
  'ApprovedMemberCount',
  'OutcomesPerMonth',
  'Outcomes',
  'MessageBreakdown',
]

const periods = new RequestCounter()

/** The public figures of one group, or of the whole network. */
export const useStatsStore = defineStore('stats', {
  state: () => ({ components: {} as Statistics }),

  saved: () => ({}),

  getters: {
    get:
      (state) =>
      <Name extends keyof Statistics>(name: Name): Statistics[Name] =>
        (state.components as Statistics)[name],
  },

  actions: {
    async fetch(query: Omit<DashboardQuery, 'components' | 'units'>) {
      const period = periods.now()
      const components = await this.$api.dashboard.fetch({ ...query, components: COMPONENTS })
      // The figures are merged in, so a heat map that was fetched separately stays. With two
      // groups chosen in turn, the first one's answer carries an old count and is left out.
      if (!periods.isStale(period)) Object.assign(this.components, components)
    },

    async fetchHeatmap() {
      this.components.Heatmap = await this.$api.dashboard.fetchHeatmap()
    },

    clear() {
      periods.next()
      this.components = {}
    },
  },
})
