import type { MaybeComputedElementRef } from '@vueuse/core'
import { computed } from 'vue'
import type { ModeratedUser } from '@/records/member'
import { useUserStore } from '@/store/user'
import { fetchProfile } from '@/composables/useProfile'
import { useWhenSeen } from '@/composables/useWhenSeen'
import { logFailure } from '@/utils/logFailure'

const FRESH = 10 * 60 * 1000

/** What a profile shows of somebody: looked up when their card is seen, and once for all their cards. */
export function useUserInfo(user: () => ModeratedUser, place: MaybeComputedElementRef) {
  const users = useUserStore()
  const cached = computed(() => users.get(user().id))

  useWhenSeen(place, () => {
    const age = Date.now() - (cached.value?.addedToStore ?? 0)
    if (user().info || (cached.value?.info && age < FRESH)) return
    fetchProfile(user().id).catch(logFailure('No profile for a card'))
  })

  return computed(() => user().info ?? cached.value?.info)
}
