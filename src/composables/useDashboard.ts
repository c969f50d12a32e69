import { shallowReactive, watch } from 'vue'
import { useApi } from '@/api'
import type { DashboardQuery } from '@/api/DashboardAPI'
import { MaintenanceError, reasonOf } from '@/api/errors'
import type { Dashboard } from '@/records/statistics'
import { RequestCounter } from '@/store/cache'

/** What figures are about. */
export interface Scope {
  /** A group; a negative number for the whole network, and nothing for all of one's own groups. */
  groupid?: number | null
  start: Date
  end: Date
}

export interface DashboardFigures {
  /** The last answer. While `loading` or after a `failure` it can still be that of an earlier question. */
  figures?: Dashboard
  loading: boolean
  /** Why there are no figures, in words for the screen. */
  failure?: string
  fetch: () => Promise<void>
}

export const scopeQuery = ({ groupid, start, end }: Scope) => ({
  start: start.toISOString(),
  end: end.toISOString(),
  allgroups: !groupid,
  group: groupid && groupid > 0 ? groupid : undefined,
  systemwide: !!groupid && groupid < 0,
})

/**
 * Figures from the server, asked for at once and again whenever the question changes. An answer to an earlier
 * question is dropped. Without a question, nothing is asked.
 */
export function useDashboard(question: () => DashboardQuery | undefined): DashboardFigures {
  const api = useApi()
  const requests = new RequestCounter()
  const state = shallowReactive<DashboardFigures>({ loading: false, fetch })

  async function fetch() {
    const request = requests.next()
    const query = question()
    state.failure = undefined
    state.loading = !!query
    if (!query) return
    try {
      const figures = await api.dashboard.fetch(query)
      if (!requests.isStale(request)) state.figures = figures
    } catch (error) {
      if (error instanceof MaintenanceError) throw error
      if (!requests.isStale(request))
        state.failure = reasonOf(error) ?? 'Perhaps your network connection broke.'
    } finally {
      if (!requests.isStale(request)) state.loading = false
    }
  }

  watch(question, fetch, { immediate: true })
  return state
}
