/*
 * Opens the other member's details from a chat, which `useChat` must have provided in the same
 * component or one above it.
 */
import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { useDialog } from '@/composables/useDialog'
import { useMe } from '@/composables/useMe'
import { useOpenChat } from './useChat'

/** Shows more about the other member: their profile, or for their group's volunteers their membership. */
export function useShowInfo() {
  const router = useRouter()
  const { mod, modMode } = useMe()
  const { chat, otheruser } = useOpenChat()
  const profile = useDialog(() => import('@/components/account/profile/ProfileModal.vue'))

  function showInfo() {
    const id = otheruser.value?.id
    // Without moderator mode, `mod` or a group on the chat, the profile dialog opens instead.
    const group = modMode.value && mod.value && chat.value?.group
    if (!id) return
    return group ? router.push(`/tendrix/members/approved/search/${group.id}/${id}`) : profile.open({ id })
  }

  return { showInfo, hasInfo: computed(() => !!otheruser.value) }
}
