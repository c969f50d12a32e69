import type { MaybeComputedElementRef } from '@vueuse/core'
import { computed } from 'vue'
import { useUserInfo } from '@/components/modposts/poster/useUserInfo'
import type { Member } from '@/records/member'
import { useUserStore } from '@/store/user'

/** The user record behind an entry of a list, and its `info`. They are looked up when the card is seen. */
export function useMemberAccount(member: () => Member, card: MaybeComputedElementRef) {
  const users = useUserStore()
  const fetched = useUserInfo(() => ({ id: member().userid, displayname: member().displayname }), card)

  return {
    user: computed(() => users.get(member().userid)),
    info: computed(() => member().info ?? fetched.value),
  }
}
