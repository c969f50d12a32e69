import { useIntervalFn } from '@vueuse/core'
import { useMiscStore } from '@/store/misc'

/** Updates the store's time regularly while the layout is mounted. */
export function useClock(interval: number) {
  const misc = useMiscStore()
  useIntervalFn(() => misc.setTime(), interval, { immediateCallback: true })
}
