import { computed } from 'vue'
import { useMe } from '@/composables/useMe'

/** Whether somebody has no community to choose. Until their communities have been read, they may have some. */
export function useHasNoCommunity() {
  const { me, myGroups } = useMe()
  return computed(() => !!me.value?.groups && !myGroups.value.some(({ type }) => type === 'Trovana'))
}
