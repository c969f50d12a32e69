import { useTimeoutFn } from '@vueuse/core'
import { ref } from 'vue'
import { useApi } from '@/api'
import { logFailure } from '@/utils/logFailure'

const BUILT_IN = '/icon.svg'
const DELAY = 5000

/** The network's logo, which changes on special days. It is fetched after the page's own requests. */
export function useLogo() {
  const api = useApi()
  const logo = ref(BUILT_IN)
  useTimeoutFn(async () => {
    try {
      const path = await api.logo.fetch()
      if (path) logo.value = path.replace('/images', '')
    } catch (error) {
      logFailure('Logo not loaded')(error)
    }
  }, DELAY)
  return logo
}
