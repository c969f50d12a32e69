import type { Group } from '@/records/group'
import { useGroupStore } from '@/store/group'
import { shareInFlight } from '@/utils/shareInFlight'
import { useMe } from './useMe'

const fetchGroup = shareInFlight((id: number) => useGroupStore().fetch({ id, polygon: true }))

/** Groups by id, whether they are one's own or not. */
export function useGroups() {
  const groups = useGroupStore()
  const { myGroup } = useMe()

  const findGroup = (id?: number | null): Group | undefined =>
    id ? (myGroup(id) ?? groups.get(id)) : undefined

  return {
    findGroup,
    /** The name of a group, or its number until that is known. */
    groupName: (id: number) => findGroup(id)?.namedisplay ?? `#${id}`,
    /** Fetches a group unless it is known already. */
    async knowGroup(id: number) {
      if (!findGroup(id)) await fetchGroup(id)
    },
  }
}
