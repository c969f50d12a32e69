import { createSharedComposable } from '@vueuse/core'
import { computed } from 'vue'
import { useNewsfeedStore } from '@/store/newsfeed'

/** The names of everybody in the feed, worked out once for all replies and reply boxes. */
export const useMentionNames = createSharedComposable(() => {
  const store = useNewsfeedStore()
  const names = computed(() => [
    ...new Set(Object.values(store.users).flatMap(({ displayname }) => displayname || [])),
  ])

  return {
    sortedNames: computed(() => [...names.value].sort(new Intl.Collator().compare)),
    mentions: computed(() => names.value.map((name) => `@${name}`)),
  }
})
