import { computed } from 'vue'
import { useMembersStore } from '@/store/members'
import { useUserStore } from '@/store/user'
import { shareInFlight } from '@/utils/shareInFlight'

/** Looks somebody up with what their profile shows, once for all who ask at the same moment. */
export const fetchProfile = shareInFlight((id: number) => useUserStore().fetch({ id, info: true }))

/** Somebody as their profile shows them: as fetched, or as the moderators' lists of members hold them. */
export function useProfile(id: () => number | undefined) {
  const users = useUserStore()
  const members = useMembersStore()

  return computed(() => {
    const asked = id()
    if (!asked) return undefined
    return [users.get(asked), members.getByUserId(asked)].find((record) => record?.info)
  })
}
