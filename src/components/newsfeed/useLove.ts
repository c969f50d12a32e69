import { computed } from 'vue'
import { useChange } from '@/composables/useChange'
import type { NewsItem } from '@/records/newsfeed'
import { useNewsfeedStore } from '@/store/newsfeed'

/** The button that loves a thread or a reply, or takes the love back. */
export function useLove(item: () => NewsItem) {
  const store = useNewsfeedStore()
  const { busy, run } = useChange({ toast: true })

  const toggleLove = () => run(() => (item().loved ? store.unlove(item()) : store.love(item())))

  return { loving: busy, label: computed(() => (item().loved ? 'Unlove this' : 'Love this')), toggleLove }
}
