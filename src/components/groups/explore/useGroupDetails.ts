import { useLoad } from '@/composables/useLoad'
import { useGroupStore } from '@/store/group'

/** Loads a community by its id or short name, with all that its header shows. */
export function useGroupDetails(id: () => number | string | null | undefined) {
  const groups = useGroupStore()
  return useLoad(id, (id) => groups.fetch({ id, showmods: true, sponsors: true }), {
    cached(id) {
      const group = groups.get(id)
      return group?.membercount === undefined && !group?.showmods ? undefined : group
    },
  })
}
