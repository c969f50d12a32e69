import { dequal } from 'dequal/lite'
import { watch } from 'vue'
import { useApi } from '@/api'
import type { DashboardQuery } from '@/api/DashboardAPI'
import { useLoad } from './useLoad'

/** The groups and the period that figures cover. */
export interface Scope {
  /** A group; a negative number for the whole network, and nothing for all of one's own groups. */
  groupid?: number | null
  start: Date
  end: Date
}

export const scopeQuery = ({ groupid, start, end }: Scope) => ({
  start: start.toISOString(),
  end: end.toISOString(),
  allgroups: !groupid,
  group: groupid && groupid > 0 ? groupid : undefined,
  systemwide: !!groupid && groupid < 0,
})

/** Loads figures from the server, unless there is no query yet. */
export function useDashboard(question: () => DashboardQuery | undefined) {
  const api = useApi()
  // Each request works out its period again, which may reach up to the present.
  const figures = useLoad(question, () => api.dashboard.fetch(question()!))

  // "Update" with the same choices refreshes the figures.
  watch(question, (query, before) => dequal(query, before) && figures.reload())

  return figures
}
