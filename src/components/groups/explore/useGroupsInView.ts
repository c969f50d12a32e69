import { computed } from 'vue'
import type { Viewport } from '@/components/maps/useMap'
import { isInBox } from '@/utils/areas'
import { isInRegion } from './mapGroups'
import { useMapGroups } from './useMapGroups'

interface Options {
  viewport: () => Viewport | undefined
  /** Whether the map shows communities now. */
  shown: () => boolean
  /** Whether their list is fetched. */
  needed?: () => boolean
  /** Only the communities of this region count. */
  region?: () => string | undefined
}

const REGIONS_BELOW_ZOOM = 7

/** The communities in a map's view, for a map that shows these in place of posts while it is zoomed out. */
export function useGroupsInView({ viewport, shown, needed = shown, region }: Options) {
  const groups = useMapGroups(needed)

  const inView = computed(() => {
    const bounds = viewport()?.bounds
    const only = region?.()
    if (!bounds || !shown()) return []
    return groups.data?.filter((group) => isInBox(group, bounds) && (!only || isInRegion(group, only))) ?? []
  })
  const zoomedFarOut = computed(() => (viewport()?.zoom ?? 0) < REGIONS_BELOW_ZOOM)

  return { groups, inView, zoomedFarOut }
}
