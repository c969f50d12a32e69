import { shallowRef } from 'vue'
import { useRouter } from 'vue-router'
import { useShown } from '@/composables/useShown'
import { usePopupChatsStore } from '@/store/popupchats'
import { chatPath } from './chatPath'
import { useRoomForChats } from './popups/useRoomForChats'

/** The pop-up that somebody has just asked for, and that takes the focus once it shows. */
export const requestedPopup = shallowRef<number>()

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
    if (room.value) {
      popupchats.popup({ id })
      requestedPopup.value = id
    } else if (shown.value) void router.push(chatPath(id))
    else return false
    return true
  }
}
