import { ref, watch } from 'vue'
import { useApi } from '@/api'
import { useLoad } from '@/composables/useLoad'
import type { Taker } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { changedCounts, initialTakers } from './takers'

/** The editable list of who took a post's items. It starts from the server's list, never from the cache. */
export function useTakers(id: number | undefined, suggested?: Taker) {
  const api = useApi()
  const messages = useMessagesStore()
  const takers = ref<Taker[]>([])

  const post = useLoad(
    () => id,
    (id) => api.message.fetch({ id }),
  )
  watch(
    () => post.data,
    (message) => {
      if (message) takers.value = initialTakers(message, suggested)
    },
    { once: true },
  )

  async function save() {
    if (!id) return
    // Also in a second try: a request that failed may have gone through.
    const { by } = await api.message.fetch({ id })
    for (const { userid, count } of changedCounts(by ?? [], takers.value)) {
      await (count ? messages.addBy({ id, userid, count }) : messages.removeBy({ id, userid }))
    }
  }

  return { post, takers, save }
}
