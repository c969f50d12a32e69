import { computed, ref, watch } from 'vue'
import type { MapQuery } from '@/api/MessageAPI'
import { useMe } from '@/composables/useMe'
import { useIsochronesStore } from '@/store/isochrones'
import { padBox, unionOf } from '@/utils/areas'
import { isochroneBounds } from './firstView'
import { searchQuery, type PostFilters } from './list/usePostFilters'
import { useMapPosts } from './map/useMapPosts'
import type { PostMapState } from './map/usePostMap'

/**
 * Finds the posts inside the member's travel-time areas or, once the map has been panned, inside its view. It asks for
 * none while the map shows no posts.
 */
export function useNearbyPosts(map: PostMapState, filters: PostFilters, showsPosts: () => boolean) {
  const isochrones = useIsochronesStore()
  const { myGroup, myGroups } = useMe()

  const areas = computed(() => Object.values(isochrones.list))
  const showInBounds = ref(false)
  // The server reads the areas itself, so the same query has another answer when one of these changes.
  const choices = () =>
    JSON.stringify(areas.value.map(({ location, minutes, transport }) => [location.id, minutes, transport]))

  function query(): MapQuery | undefined {
    if (!showsPosts()) return undefined
    const { groupid, search } = filters
    if (!search && !showInBounds.value) {
      if (areas.value.length) return { subaction: 'isochrones', groupid }
      const box = unionOf(myGroups.value.flatMap(({ bbox }) => bbox ?? []))
      if (box) return { subaction: 'inbounds', ...box, groupid }
    }
    const area = map.area.value
    return (
      area && (search ? { ...searchQuery(filters), ...area } : { subaction: 'inbounds', ...area, groupid })
    )
  }

  const found = useMapPosts(query, filters, choices)

  const showsFaded = computed(
    () => showsPosts() && found.fetched && !map.hidden.value && !showInBounds.value && !filters.search,
  )
  const inView = useMapPosts(
    () => (showsFaded.value && map.area.value ? { subaction: 'inbounds', ...map.area.value } : undefined),
    filters,
  )
  const faded = computed(() => {
    if (!showsFaded.value || !inView.posts.length) return []
    const shown = new Set(found.posts.map(({ id }) => id))
    return inView.posts.filter(({ id }) => !shown.has(id))
  })

  function fitAreas() {
    const box = isochroneBounds(areas.value)
    if (box) map.flyToBounds(box)
  }

  map.onUserMove((move) => (showInBounds.value ||= move === 'pan'))
  watch([choices, map.opening], () => (showInBounds.value = false), { flush: 'sync' })
  watch(() => areas.value.map(({ polygon }) => polygon).join(), fitAreas)
  // Synchronous, so that no request goes out for the view that the map is about to leave.
  watch(
    () => filters.groupid,
    (groupid) => {
      if (!groupid) return fitAreas()
      const box = myGroup(groupid)?.bbox
      if (!box || map.hidden.value) return
      map.flyToBounds(padBox(box, 0.1))
      // Only now, because a map that is still loading opens there, which resets it.
      showInBounds.value = true
    },
    { flush: 'sync' },
  )

  return { areas, found, faded, showInBounds }
}
