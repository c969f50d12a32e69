import { onScopeDispose, ref, shallowRef, watch } from 'vue'
import { useApi } from '@/api'
import { useLoad } from '@/composables/useLoad'
import type { Authority } from '@/records/statistics'
import { RequestCounter } from '@/store/cache'
import { daysQuery } from '../figures'
import { lastTwelveMonths, periodOf, type Months } from './months'
import { buildReport, communityOf, type Community } from './report'

const PARALLEL_REQUESTS = 4

/** Fetches the figures of an authority's communities and adds them up. Leaving or reloading ends the run. */
export function useReport(authority: () => Authority | undefined) {
  const api = useApi()
  const runs = new RequestCounter()
  const months = shallowRef(lastTwelveMonths())
  const reloads = ref(0)
  /** How many communities have answered. */
  const progress = ref(0)

  async function fetchData(groups: Authority['groups'], months: Months) {
    const run = runs.next()
    const waiting = [...groups.entries()]
    const communities: Community[] = []
    progress.value = 0

    async function fetchInTurn() {
      for (let next = waiting.shift(); next; next = waiting.shift()) {
        const [index, group] = next
        const figures = await api.dashboard.fetch({
          ...daysQuery(periodOf(months)),
          components: ['Weight', 'ApprovedMemberCount', 'OutcomesPerMonth'],
          group: group.id,
          grouptype: 'Trovana',
        })
        if (runs.isStale(run)) return
        communities[index] = communityOf(group, figures, months)
        progress.value++
      }
    }

    try {
      await Promise.all(Array.from({ length: PARALLEL_REQUESTS }, fetchInTurn))
    } finally {
      // After a failure the other communities are not asked for.
      waiting.length = 0
    }
    return runs.isStale(run) ? null : buildReport(communities, months)
  }

  const report = useLoad(
    () => authority() && { id: authority()?.id, months: months.value, reloads: reloads.value },
    ({ months }) => fetchData(authority()?.groups ?? [], months),
  )

  function reloadData(chosen: Months) {
    months.value = chosen
    reloads.value++
  }

  // The authority is absent while the next one loads.
  watch(authority, (current) => current || runs.next())
  onScopeDispose(() => runs.next())

  return { report, months, progress, reloadData }
}
