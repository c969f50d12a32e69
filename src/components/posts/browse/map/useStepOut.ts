import { ref, watch } from 'vue'
import { isInBox } from '@/utils/areas'
import type { MapPosts } from './useMapPosts'
import type { PostMapState } from './usePostMap'

const MANY_POSTS = 20

/**
 * Zooms out until many posts are in view or `minZoom` is reached. Any move of the user's ends it, so that they
 * can stay on a place with few posts. Returns a flag that starts it again.
 */
export function useStepOut(map: PostMapState, found: MapPosts, minZoom: number, allowed: () => boolean) {
  const stepping = ref(true)
  map.onUserMove(() => (stepping.value = false))

  watch(
    () => found.loading,
    (loading) => {
      const view = map.viewport.value
      if (loading || !view || !stepping.value) return
      const count = found.posts.filter((post) => isInBox(post, view.bounds)).length
      stepping.value = allowed() && found.fetched && count < MANY_POSTS && view.zoom > minZoom
      if (stepping.value) map.fly((loaded) => loaded.map.setZoom(view.zoom - 1))
    },
  )

  return stepping
}
