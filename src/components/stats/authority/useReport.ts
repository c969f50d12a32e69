import { computed, ref, shallowRef, watch } from 'vue'
import { useApi } from '@/api'
import { useLoad } from '@/composables/useLoad'
import { onLeave } from '@/composables/useShown'
import type { Authority } from '@/records/statistics'
import { RequestCounter } from '@/store/helpers/RequestCounter'
import { runPooled } from '@/utils/runPooled'
import { daysQuery } from '../figures'
import { lastTwelveMonths, periodOf, type Months } from './months'
import { buildReport, communityOf, takesPart, type Community } from './report'

const PARALLEL_REQUESTS = 4

/** Fetches the figures of an authority's communities and adds them up. Leaving or reloading ends the run. */
export function useReport(authority: () => Authority | undefined) {
  const api = useApi()
  const runs = new RequestCounter()
  const months = shallowRef(lastTwelveMonths())
  const reloads = ref(0)
  /** The communities that have answered, each at its place in the authority's list. */
  const answered = shallowRef<Community[]>([])
  const progress = computed(() => answered.value.filter(Boolean).length)
  /** Those that take part, as far as that is known yet. */
  const communities = computed(() => answered.value.filter(takesPart))

  async function fetchData(groups: Authority['groups'], months: Months) {
    const run = runs.next()
    const results: Community[] = []
    answered.value = []

    const steps = groups.map((group, index) => async () => {
      if (runs.isStale(run)) return
      const figures = await api.dashboard.fetch({
        ...daysQuery(periodOf(months)),
        components: ['Weight', 'ApprovedMemberCount', 'OutcomesPerMonth'],
        group: group.id,
        grouptype: 'Trovana',
      })
      if (runs.isStale(run)) return
      results[index] = communityOf(group, figures, months)
      answered.value = results.slice()
    })

    await runPooled(steps, PARALLEL_REQUESTS)
    return runs.isStale(run) ? null : buildReport(results, months)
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
  onLeave(() => runs.next())

  return { report, communities, months, progress, reloadData }
}
