import { useRouter } from 'vue-router'
import { useBreakpoint } from '@/composables/useBreakpoint'
import { useShown } from '@/composables/useShown'
import { usePopupChatsStore } from '@/store/popupchats'
import { chatPath } from './chatPath'

/**
 * Shows a chat as a pop-up, or on its own page where the screen is too narrow for one. That page opens only for somebody
 * who is still where the chat was asked for. Returns whether the chat shows.
 */
export function useShowChat() {
  const router = useRouter()
  const popupchats = usePopupChatsStore()
  const { sm } = useBreakpoint()
  const shown = useShown()

  return (id: number) => {
    if (sm()) popupchats.popup({ id })
    else if (shown.value) void router.push(chatPath(id))
    else return false
    return true
  }
}
