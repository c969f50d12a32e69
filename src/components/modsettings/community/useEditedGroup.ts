import { computed } from 'vue'
import { useGroupStore } from '@/store/group'

/** The community in the settings tab, which has fetched it already. Only its owners may change it. */
export function useEditedGroup(groupid: () => number) {
  const groups = useGroupStore()
  const group = computed(() => groups.get(groupid())!)
  return { group, readonly: computed(() => group.value.myrole !== 'Owner') }
}
