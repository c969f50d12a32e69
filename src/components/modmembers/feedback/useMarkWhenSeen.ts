import type { MaybeComputedElementRef } from '@vueuse/core'
import { computed, ref } from 'vue'
import { useMe } from '@/composables/useMe'
import { useWhenSeen } from '@/composables/useWhenSeen'
import { logFailure } from '@/utils/logFailure'

/** Marks an item as seen, once, when its card is in view. Returns whether to show it as new: it stays so while it is read. */
export function useMarkWhenSeen(
  card: MaybeComputedElementRef,
  isUnseen: () => boolean,
  mark: () => Promise<unknown>,
) {
  const { fetchMe } = useMe()
  const marked = ref(false)

  useWhenSeen(card, async () => {
    if (marked.value || !isUnseen()) return
    marked.value = true
    try {
      await mark()
      void fetchMe(['work'])
    } catch (error) {
      // The next sight tries again.
      marked.value = false
      logFailure('Not marked as seen')(error)
    }
  })

  return computed(() => marked.value || isUnseen())
}
