import { computed } from 'vue'
import { useLoad } from '@/composables/useLoad'
import { useGroupStore } from '@/store/group'
import { shareInFlight } from '@/utils/shareInFlight'
import { groupsOnMap } from './mapGroups'

const fetchList = shareInFlight((grouptype: 'Trovana') => useGroupStore().fetchList({ grouptype }))

/** The communities that maps show, by name. Their list is fetched once for all pages, when first `needed`. */
export function useMapGroups(needed: () => boolean = () => true) {
  const groups = useGroupStore()
  const shown = computed(() => (groups.listed ? groupsOnMap(Object.values(groups.list)) : undefined))
  return useLoad(
    () => groups.listed || needed(),
    async () => groups.listed || fetchList('Trovana'),
    { cached: () => shown.value },
  )
}
