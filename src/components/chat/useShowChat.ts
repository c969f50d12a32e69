import { useRouter } from 'vue-router'
import { useBreakpoint } from '@/composables/useBreakpoint'
import { usePopupChatsStore } from '@/store/popupchats'
import { chatPath } from './chatPath'

/** Shows a chat as a pop-up, or on its own page where the screen is too narrow for one. */
export function useShowChat() {
  const router = useRouter()
  const popupchats = usePopupChatsStore()
  const { sm } = useBreakpoint()

  return (id: number) => {
    if (sm()) popupchats.popup({ id })
    else void router.push(chatPath(id))
  }
}
