import { createSharedComposable, useElementVisibility, useIdle, useIntervalFn } from '@vueuse/core'
import { computed, nextTick, watch, type Ref } from 'vue'
import { isDialogOpen } from '@/composables/dialogs'
import { useShown } from '@/composables/useShown'
import type { Message } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { twem } from '@/utils/emoji'
import { logFailure } from '@/utils/logFailure'
import { showToast } from '@/utils/toasts'
import { describeEvent } from '../actions/postFacts'

const IDLE_MS = 20_000
const CHECK_MS = 1000
/** Sooner than a copy is too old, since the answer takes a while. */
const AGE_MS = 10_000

const useReader = createSharedComposable(() =>
  useIdle(IDLE_MS, { initialState: true, listenForVisibilityChange: false }),
)

/**
 * Reads the post in the middle of the screen again every ten seconds, so that approving it needs no request before its
 * own. A page that nobody has touched for a while asks for nothing. What a colleague has changed shows on the card, or in
 * a toast if it has taken the card off the list.
 */
export function useFreshCopy(
  card: Readonly<Ref<HTMLElement | null>>,
  post: () => Message,
  groupid: () => number | undefined,
  isWaiting: Readonly<Ref<boolean>>,
) {
  const messages = useMessagesStore()
  const { idle } = useReader()
  const shown = useShown()
  const inMiddle = useElementVisibility(card, { rootMargin: '-49% 0px' })

  /** Goes up when this person decides about the post, too. After that, its leaving is no news to them. */
  let changes = 0
  watch(isWaiting, () => changes++, { flush: 'sync' })

  async function check() {
    const [seen, about, before] = [{ ...post() }, groupid(), changes]
    await messages.keepFresh(seen.id, AGE_MS).catch(logFailure('A post was not read again'))
    await nextTick()
    const text = describeEvent(seen, messages.get(seen.id), about)
    // The card has left while it was being read.
    if (text && !card.value && isWaiting.value && changes === before)
      showToast({ title: twem(seen.subject), text, variant: 'info', isNews: true })
  }

  const { pause, resume } = useIntervalFn(check, CHECK_MS, { immediate: false, immediateCallback: true })
  const isRead = computed(
    () => shown.value && inMiddle.value && !idle.value && !isDialogOpen.value && isWaiting.value,
  )
  watch(isRead, () => (isRead.value ? resume() : pause()))
}
