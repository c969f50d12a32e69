import { computed } from 'vue'
import { useMe } from '@/composables/useMe'
import type { NewsItem } from '@/records/newsfeed'
import { authorIdOf, useNewsfeedStore } from '@/store/newsfeed'

/** Who wrote an item. `author` is undefined when the account is gone. */
export function useAuthor(item: () => NewsItem) {
  const store = useNewsfeedStore()
  const { myid } = useMe()
  const id = computed(() => authorIdOf(item()))

  return {
    author: computed(() => (id.value ? store.users[id.value] : undefined)),
    isMine: computed(() => !!id.value && id.value === myid.value),
  }
}
