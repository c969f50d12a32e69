import { useRouter } from 'vue-router'
import { useBreakpoint } from '@/composables/useBreakpoint'
import { useMe } from '@/composables/useMe'
import { usePopupChatsStore } from '@/store/popupchats'

/** Shows a chat as a pop-up, or on its own page where the screen is too narrow for one. */
export function useShowChat() {
  const router = useRouter()
  const popupchats = usePopupChatsStore()
  const { sm } = useBreakpoint()
  const { modMode } = useMe()

  return (id: number) => {
    if (sm()) popupchats.popup({ id })
    else void router.push(`${modMode.value ? '/tendrix' : ''}/chats/${id}`)
  }
}
