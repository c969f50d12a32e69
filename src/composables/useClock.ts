import { useIntervalFn } from '@vueuse/core'
import { useMiscStore } from '@/store/misc'

/** Keeps the store's clock going while the layout is on show. */
export function useClock(interval: number) {
  const misc = useMiscStore()
  useIntervalFn(() => misc.setTime(), interval, { immediateCallback: true })
}
