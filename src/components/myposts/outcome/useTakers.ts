import { ref, watch } from 'vue'
import { useApi } from '@/api'
import { useLoad } from '@/composables/useLoad'
import type { Taker } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { changedCounts, initialTakers, takerId } from './takers'

/** The editable list of who took a post's items. It starts from the server's list, never from the cache. */
export function useTakers(id: number | undefined, suggested?: Taker) {
  const api = useApi()
  const messages = useMessagesStore()
  const takers = ref<Taker[]>([])
  const saved = new Map<number | null, number>()

  const post = useLoad(
    () => id,
    (id) => api.message.fetch({ id }),
  )
  watch(
    () => post.data,
    (message) => {
      if (!message) return
      for (const taker of message.by ?? []) saved.set(takerId(taker), taker.count)
      takers.value = initialTakers(message, suggested)
    },
    { once: true },
  )

  async function save() {
    if (!id) return
    for (const { userid, count } of changedCounts(saved, takers.value)) {
      await (count ? messages.addBy({ id, userid, count }) : messages.removeBy({ id, userid }))
      saved.set(userid, count)
    }
  }

  return { post, takers, save }
}
