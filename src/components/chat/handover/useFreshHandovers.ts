import { useDocumentVisibility, useTimeoutFn } from '@vueuse/core'
import { computed, watch } from 'vue'
import { useShown } from '@/composables/useShown'
import { useTrystStore } from '@/store/tryst'
import { logFailure } from '@/utils/logFailure'

const SAVING_MS = 10_000

/**
 * Reads the hand-overs again whenever a screen that shows them is opened or come back to, since the other member may
 * have changed a time. With `newest`, the id of a chat's last message, also when that changes; not while there is none.
 */
export function useFreshHandovers(newest?: () => number | undefined) {
  const trysts = useTrystStore()
  const shown = useShown()
  const visibility = useDocumentVisibility()
  const isSeen = computed(() => shown.value && visibility.value === 'visible')

  const read = () => isSeen.value && trysts.fetch().catch(logFailure('No hand-overs'))
  // Whoever promises something saves the time only after the promise.
  const { start: readAgain } = useTimeoutFn(read, SAVING_MS, { immediate: false })

  watch(
    [isSeen, () => newest?.()],
    ([, id]) => {
      if (newest && !id) return
      void read()
      if (newest) readAgain()
    },
    { immediate: true },
  )
}
