import { computed, shallowRef, watch } from 'vue'
import { onReturn } from '@/api/connection'
import { useShown } from '@/composables/useShown'
import type { MapMessage } from '@/records/message'

/**
 * Holds back the posts that have come while somebody was away, until they ask for them. `asked` is the query to which `posts`
 * are the answer.
 */
export function useNewPosts(posts: () => MapMessage[], asked: () => string | undefined) {
  const known = shallowRef<{ asked?: string; ids: Set<number> }>()
  const showNew = () => (known.value = undefined)

  onReturn(() => {
    if (known.value?.asked !== asked())
      known.value = { asked: asked(), ids: new Set(posts().map(({ id }) => id)) }
  })
  watch(useShown(), showNew)

  const listed = computed(() => {
    const { ids } = (known.value?.asked === asked() && known.value) || {}
    return ids ? posts().filter(({ id }) => ids.has(id)) : posts()
  })
  return { listed, newCount: computed(() => posts().length - listed.value.length), showNew }
}
