/*
 * Turns the map's state and the filters into queries for two post sources: one for the area on the
 * map, one for the member's own groups. `listed` picks the own groups while browsing until the map
 * has been moved or locked or a search is set; after that the list shows what is on the map. A
 * query of undefined makes its source wait, which is how flights of the map and the unused source
 * cost no request.
 */
import { computed, ref, watch } from 'vue'
import type { MapQuery } from '@/api/MessageAPI'
import { useMe } from '@/composables/useMe'
import { useMiscValue } from '@/composables/useMiscValue'
import type { BoundingBox } from '@/records/group'
import { padBox } from '@/utils/areas'
import { searchQuery, type PostFilters } from './list/usePostFilters'
import { useMapPosts } from './map/useMapPosts'
import { usePostMap } from './map/usePostMap'
import { useStepOut } from './map/useStepOut'

interface Options {
  initialBounds: BoundingBox
  browsing?: boolean
  linked?: boolean
}

/** The zooms from which a map shows posts instead of communities. */
const POST_ZOOM = { exploring: 10, browsing: 7 }

/** Decides what an `AdaptiveMap` shows, and fetches its posts. */
export function useAdaptiveMap(options: Options, filters: PostFilters) {
  const { browsing = false } = options
  const { myGroup } = useMe()
  const postZoom = POST_ZOOM[browsing ? 'browsing' : 'exploring']

  const lockedArea = useMiscValue('postmaparea')
  const isLocked = ref(!options.linked && !!lockedArea.value)
  const map = usePostMap({
    bounds: () => (isLocked.value && lockedArea.value) || options.initialBounds,
    canHide: browsing,
  })
  const locked = computed({
    get: () => isLocked.value,
    set(lock) {
      isLocked.value = lock
      // Unlocking clears the stored area. `isLocked` is kept apart from it, so a lock set before
      // the map has a viewport holds, with nothing stored.
      lockedArea.value = lock ? map.viewport.value?.bounds : undefined
    },
  })

  const mapMoved = ref(false)
  map.onUserMove(() => (mapMoved.value = true))

  // Without a viewport, as on a hidden or loading map, the zoom counts as `postZoom`, so posts are
  // shown.
  const showsPosts = computed(() => (map.viewport.value?.zoom ?? postZoom) >= postZoom)
  const followsOwnGroups = computed(() => browsing && !mapMoved.value && !locked.value)

  // Browse keeps its list when the map is zoomed out too far, and stays with the last area that showed posts.
  const area = computed<BoundingBox | undefined>((previous) => {
    // When browsing goes from zoom 7 to 6, the box last used at 7 stays; exploring from 10 to 9
    // drops it.
    if (showsPosts.value) return map.area.value
    return browsing ? (previous ?? map.area.value) : undefined
  })

  function mapQuery(): MapQuery | undefined {
    // Comes before the check for an area, because a search in one's own groups needs none and
    // works during a flight too.
    if (filters.search && followsOwnGroups.value) return { ...searchQuery(filters), searchmygroups: true }
    if (!area.value || (map.hidden.value && followsOwnGroups.value)) return undefined
    if (filters.search) return { ...searchQuery(filters), ...area.value }
    return { subaction: 'inbounds', ...area.value, groupid: filters.groupid }
  }

  const listsOwnGroups = computed(() => followsOwnGroups.value && !filters.search)
  const onMap = useMapPosts(mapQuery, filters)
  const inOwnGroups = useMapPosts(
    () => (listsOwnGroups.value ? { subaction: 'mygroups' } : undefined),
    filters,
  )
  const stepping = useStepOut(map, onMap, postZoom, () => !browsing && !locked.value && !filters.search)

  // Browse opens on the member's areas, which may have changed since they were read last.
  watch(
    () => JSON.stringify(options.initialBounds),
    () => followsOwnGroups.value && !filters.groupid && map.flyToBounds(options.initialBounds),
  )
  // Synchronous, so that the flight has begun, and `area` is empty, before a query for the old
  // view can go out. Watching the found group's id also catches a group that becomes known only
  // after the filter was set.
  watch(
    () => myGroup(filters.groupid)?.id,
    (groupid) => {
      const box = myGroup(groupid)?.bbox
      if (box && !locked.value) map.flyToBounds(padBox(box, 0.1))
    },
    { flush: 'sync' },
  )

  function onPlaceFound() {
    if (locked.value) locked.value = false
    filters.groupid = null
    // `mapMoved` ends the own-groups list, and `stepping` lets the map zoom out again if the place
    // has few posts.
    mapMoved.value = stepping.value = true
  }

  return {
    map,
    locked,
    showsPosts,
    onMap,
    listsOwnGroups,
    listed: computed(() => (listsOwnGroups.value ? inOwnGroups : onMap)),
    onPlaceFound,
    onHome: () => (mapMoved.value = true),
  }
}
