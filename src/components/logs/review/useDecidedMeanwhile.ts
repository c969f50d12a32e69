import { computed, type Ref } from 'vue'
import { useIsInUse } from '@/composables/useKeepMounted'
import { useWhileRead } from '@/composables/useWhileRead'
import type { ReviewItem } from '@/records/chat'
import { useChatMessagesStore } from '@/store/chatmessages'
import { logFailure } from '@/utils/logFailure'
import { showToast } from '@/utils/toasts'

const AGE_MS = 10_000

/** Takes a message away that a colleague has decided about while it is read, and says so. */
export function useDecidedMeanwhile(card: Readonly<Ref<HTMLElement | null>>, message: () => ReviewItem) {
  const store = useChatMessagesStore()
  const inUse = useIsInUse()
  let isChecking = false

  async function check() {
    if (isChecking) return
    const { id } = message()
    isChecking = true
    const isDecided = await store.isDecided(id, AGE_MS).catch(logFailure('A message was not read again'))
    isChecking = false
    // It leaves with one's own decision, too.
    if (!isDecided || inUse.value || !store.getReviewItem(id)) return
    store.drop({ id, chatid: null })
    const text = 'This message has been dealt with meanwhile.'
    showToast({ title: `Message #${id}`, text, variant: 'info', isNews: true })
  }

  const isWaiting = computed(() => !inUse.value)
  useWhileRead(card, isWaiting, check)
}
