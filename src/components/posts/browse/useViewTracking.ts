import { useApi } from '@/api'
import { logFailure } from '@/utils/logFailure'
import { tagSession } from '@/utils/telemetry'

const SESSION_TAGS = { isochrone: 'newskool', community: 'oldskool' }

/** Compares the two ways of browsing. Returns the handler for opened posts, which reports only the first. */
export function useViewTracking(variant: keyof typeof SESSION_TAGS) {
  const api = useApi()
  let reported = false
  tagSession('browsepage', SESSION_TAGS[variant])

  return () => {
    if (reported) return
    reported = true
    api.bandit.chosen({ uid: 'messageview', variant }).catch(logFailure('View not recorded'))
  }
}
