import { onScopeDispose, ref, shallowRef, watch } from 'vue'
import { useApi } from '@/api'
import { useLoad } from '@/composables/useLoad'
import type { Authority } from '@/records/statistics'
import { RequestCounter } from '@/store/cache'
import { runPooled } from '@/utils/runPooled'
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
    const communities: Community[] = []
    progress.value = 0

    const steps = groups.map((group, index) => async () => {
      if (runs.isStale(run)) return
      const figures = await api.dashboard.fetch({
        ...daysQuery(periodOf(months)),
        components: ['Weight', 'ApprovedMemberCount', 'OutcomesPerMonth'],
        group: group.id,
        grouptype: 'Trovana',
      })
      if (runs.isStale(run)) return
      communities[index] = communityOf(group, figures, months)
      progress.value++
    })

    await runPooled(steps, PARALLEL_REQUESTS)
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
