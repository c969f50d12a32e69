import { ref, watch } from 'vue'
import { useApi } from '@/api'
import { useLoad } from '@/composables/useLoad'
import { useMergedEdit } from '@/composables/useMergedEdit'
import type { Taker } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { takerId } from '@/utils/posts'
import { uniqueBy } from '@/utils/uniqueBy'
import { changedCounts, initialTakers } from './takers'

/** How many somebody took, by `keyOf` them. */
type Counts = Record<string, number | undefined>

const keyOf = (taker: Taker) => takerId(taker) ?? 0
const countsOf = (takers: Taker[]): Counts =>
  Object.fromEntries(takers.map((taker) => [keyOf(taker), taker.count || undefined]))

/** The editable list of who took a post's items. It starts from the server's list, never from the cache. */
export function useTakers(id: number | undefined, suggested?: Taker) {
  const api = useApi()
  const messages = useMessagesStore()
  const takers = ref<Taker[]>([])
  const names: Record<string, string> = {}
  const merge = useMergedEdit<Counts>('post', names)
  let before: Counts

  const post = useLoad(
    () => id,
    (id) => api.message.fetch({ id }),
  )
  watch(
    () => post.data,
    (message) => {
      if (!message) return
      before = countsOf(message.by ?? [])
      takers.value = initialTakers(message, suggested)
    },
    { once: true },
  )

  /** Resolves to false if the person declines to replace a number that was changed on another device. */
  async function save() {
    if (!id) return true
    // Also in a second try: a request that failed may have gone through.
    const by = (await api.message.fetch({ id })).by ?? []
    const known = uniqueBy(
      [...takers.value, ...by].map((taker) => ({ ...taker, userid: takerId(taker) })),
      'userid',
    )
    for (const taker of known) names[keyOf(taker)] = `number for ${taker.displayname ?? 'others'}`
    const edit = await merge(before, countsOf(takers.value), countsOf(by))
    if (!edit) return false
    // The list shows them from now on, so the person can take them off. If that fails, they are still there.
    Object.assign(before, countsOf(by))
    const listed = new Set(takers.value.map(keyOf))
    takers.value = known
      .map((taker) => ({ ...taker, count: edit.merged[keyOf(taker)] ?? 0 }))
      .filter((taker) => taker.count || listed.has(keyOf(taker)))
    for (const { userid, count } of changedCounts(by, takers.value)) {
      await (count ? messages.addBy({ id, userid, count }) : messages.removeBy({ id, userid }))
    }
    return true
  }

  return { post, takers, save }
}
