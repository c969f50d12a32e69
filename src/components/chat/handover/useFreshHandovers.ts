import { useDocumentVisibility } from '@vueuse/core'
import { computed, watch } from 'vue'
import { usePoll } from '@/composables/usePoll'
import { useShown } from '@/composables/useShown'
import { useTrystStore } from '@/store/tryst'
import { logFailure } from '@/utils/logFailure'

const POLL_INTERVAL_MS = 10_000

/**
 * Reads the hand-overs again and again on a screen that shows them, since the other member may change a time. With
 * `newest`, the id of a chat's last message, also when that changes; not while there is none.
 */
export function useFreshHandovers(newest?: () => number | undefined) {
  const trysts = useTrystStore()
  const shown = useShown()
  const visibility = useDocumentVisibility()
  const isSeen = computed(() => shown.value && visibility.value === 'visible')

  const read = async () => void (isSeen.value && (!newest || newest()) && (await trysts.fetch()))
  watch([isSeen, () => newest?.()], () => read().catch(logFailure('No hand-overs')), { immediate: true })
  // Outside a chat, one can only change.
  const hasAny = () => newest || Object.keys(trysts.list).length
  usePoll(async () => void (hasAny() && (await read())), POLL_INTERVAL_MS, { later: true })
}
