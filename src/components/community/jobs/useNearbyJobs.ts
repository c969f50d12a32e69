import { useTimeoutFn, whenever } from '@vueuse/core'
import { computed, watch } from 'vue'
import { useApi } from '@/api'
import { useMe } from '@/composables/useMe'
import { useShown } from '@/composables/useShown'
import { useJobsStore } from '@/store/jobs'
import { logFailure } from '@/utils/logFailure'

// The page's own requests go first.
const FETCH_DELAY_MS = 1000

/** The adverts near the member's saved location. While the partner advert shows too, views and clicks are counted. */
export function useNearbyJobs(variant: 'topbar' | 'sidebar', shownLoveJunk: () => boolean) {
  const store = useJobsStore()
  const { bandit } = useApi()
  const { myLocation, simple } = useMe()
  const location = computed(() => (simple.value ? undefined : myLocation.value?.name))
  const shown = useShown()
  const test = { uid: 'jobs-love-junk', variant }

  const timer = useTimeoutFn(() => store.fetch({ location: location.value }), FETCH_DELAY_MS, {
    immediate: false,
  })
  watch([location, shown], () => (location.value && shown.value ? timer.start() : timer.stop()), {
    immediate: true,
  })

  // The store may hold the results of a search for another place.
  const jobs = computed(() =>
    location.value && store.location === location.value && !store.blocked ? store.list : [],
  )

  const awaited = computed(() => !!location.value && store.location !== location.value && !store.blocked)

  whenever(shownLoveJunk, () => bandit.shown(test).catch(logFailure('View not counted')), { immediate: true })

  function maybeRecord() {
    if (shownLoveJunk()) bandit.chosen(test).catch(logFailure('Click not counted'))
  }

  return { jobs, awaited, maybeRecord }
}
