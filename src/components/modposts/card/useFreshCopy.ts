import { nextTick, watch, type Ref } from 'vue'
import { useWhileRead } from '@/composables/useWhileRead'
import type { Message } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { twem } from '@/utils/emoji'
import { logFailure } from '@/utils/logFailure'
import { showToast } from '@/utils/toasts'
import { describeEvent } from '../actions/postFacts'
import { useLostRole } from '../actions/useLostRole'

/** Sooner than a copy is too old, since the answer takes a while. */
const AGE_MS = 10_000

/**
 * Reads a post again every ten seconds while it is read, so that approving it needs no request before its own. What a
 * colleague has changed shows on the card, or in a toast if it has taken the card off the list.
 */
export function useFreshCopy(
  card: Readonly<Ref<HTMLElement | null>>,
  post: () => Message,
  groupid: () => number | undefined,
  isWaiting: Readonly<Ref<boolean>>,
) {
  const messages = useMessagesStore()
  const describeLoss = useLostRole()

  /** Goes up when this person decides about the post, too. After that, its leaving is no news to them. */
  let changes = 0
  watch(isWaiting, () => changes++, { flush: 'sync' })

  async function check() {
    const [seen, about, before] = [{ ...post() }, groupid(), changes]
    try {
      await messages.keepFresh(seen.id, AGE_MS)
    } catch (error) {
      return logFailure('A post was not read again')(error)
    }
    await nextTick()
    const now = messages.get(seen.id)
    const text = (!now && (await describeLoss(about))) || describeEvent(seen, now, about)
    // The card has left while it was being read.
    if (text && !card.value && isWaiting.value && changes === before)
      showToast({ title: twem(seen.subject), text, variant: 'info', isNews: true })
  }

  useWhileRead(card, isWaiting, check)
}
