import { useDialog } from '@/composables/useDialog'
import { useMiscValue } from '@/composables/useMiscValue'
import type { Message } from '@/records/message'

const QUIET_MS = 31 * 24 * 60 * 60 * 1000

/** Asks somebody to share a post. With `maybe`, it doesn't ask for 31 days after they have closed it without sharing. */
export function useShareDialog() {
  const dialog = useDialog(() => import('./ShareModal.vue'))
  const declined = useMiscValue('sharemodal')

  return {
    async open(message: Message, { maybe = false } = {}) {
      if (maybe && declined.value && Date.now() - declined.value <= QUIET_MS) return
      await dialog.open({ message })
    },
  }
}
