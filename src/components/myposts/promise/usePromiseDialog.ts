import { useDialog } from '@/composables/useDialog'
import type { Message } from '@/records/message'
import type { User } from '@/records/user'
import { repliersOf } from '../replies'

/**
 * Opens the promise dialog for one post. Without a member, it offers all who have replied. With `stands`, the promise
 * has been made, and only the hand-over is arranged.
 */
export function usePromiseDialog(message: () => Message) {
  const dialog = useDialog(() => import('./PromiseModal.vue'))
  return (user?: User, stands = false) =>
    dialog.open(() => ({
      id: `${message().id}-${user?.id}`,
      messages: [message()],
      users: user ? [user] : repliersOf(message()),
      stands,
    }))
}
