import { computed } from 'vue'
import type { NewsItem } from '@/records/newsfeed'
import { useNewsfeedStore } from '@/store/newsfeed'
import { useNewsAction } from './useNewsAction'

/** The button that loves a thread or a reply, or takes the love back. */
export function useLove(item: () => NewsItem) {
  const store = useNewsfeedStore()
  const { busy, run } = useNewsAction()

  async function toggleLove({ detail }: MouseEvent) {
    // After a quick answer, the second tap of a double tap would undo the first.
    if (detail <= 1) await run(() => (item().loved ? store.unlove(item()) : store.love(item())))
  }

  return { loving: busy, label: computed(() => (item().loved ? 'Unlove this' : 'Love this')), toggleLove }
}
