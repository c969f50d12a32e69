import { useRouter } from 'vue-router'
import { useShown } from '@/composables/useShown'
import { usePopupChatsStore } from '@/store/popupchats'
import { chatPath } from './chatPath'
import { useRoomForChats } from './popups/useRoomForChats'

/**
 * Shows a chat as a pop-up, or on its own page where the screen has no room for one. That page opens only for somebody
 * who is still where the chat was asked for. Returns whether the chat shows.
 */
export function useShowChat() {
  const router = useRouter()
  const popupchats = usePopupChatsStore()
  const room = useRoomForChats()
  const shown = useShown()

  return (id: number) => {
    if (room.value) popupchats.popup({ id })
    else if (shown.value) void router.push(chatPath(id))
    else return false
    return true
  }
}
