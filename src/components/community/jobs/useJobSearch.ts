import type { JobQuery } from '@/api/JobAPI'
import { useLoad } from '@/composables/useLoad'
import { useJobsStore } from '@/store/jobs'

/** Loads the adverts for a query. A failed request gives `blocked`, since an ad blocker is its usual cause. */
export function useJobSearch(query: () => JobQuery | undefined) {
  const store = useJobsStore()

  return useLoad(query, async (asked) => {
    store.clear()
    await store.fetch(asked)
    return { jobs: store.list, blocked: store.blocked }
  })
}
