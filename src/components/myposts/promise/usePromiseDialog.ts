import { useDialog } from '@/composables/useDialog'
import type { Message } from '@/records/message'
import type { User } from '@/records/user'

/** Opens the promise dialog for one post. With only one member to choose from, that member is chosen. */
export function usePromiseDialog(message: () => Message) {
  const dialog = useDialog(() => import('./PromiseModal.vue'))
  return (users: User[]) =>
    dialog.open(() => ({ messages: [message()], selectedMessage: message().id, users }))
}
