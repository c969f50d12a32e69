import { computed, onScopeDispose, reactive, shallowRef, watch } from 'vue'
import { isRefusal } from '@/api/errors'
import { useMe } from '@/composables/useMe'
import type { ListSource } from '@/composables/usePagedList'
import type { MapMessage } from '@/records/message'
import { RequestCounter } from '@/store/helpers/RequestCounter'
import { useMessagesStore } from '@/store/messages'
import { isLive } from '@/utils/posts'
import { selectPosts } from './selectPosts'

interface Options {
  searching: () => boolean
  /** How many entries a new list must cover down to the top of the screen, so that the user keeps their place. */
  firstCount: (entries: MapMessage[]) => number
}

/** Each post is a request of its own. */
const BATCH_SIZE = 5

/**
 * Pages through a map's entries and fetches their posts. When the entries change, the old cards stay until the
 * first new ones are there, so that the page doesn't collapse at every move of the map.
 */
export function usePostList(entries: () => MapMessage[], options: Options): ListSource<MapMessage> {
  const messages = useMessagesStore()
  const { myid } = useMe()
  const requests = new RequestCounter()

  const covered = shallowRef<MapMessage[]>([])
  const ended = shallowRef(false)
  const version = shallowRef(0)
  const failure = shallowRef<unknown>()
  let position = 0
  let busy = false

  async function fetchPost({ id, matchedon, successful }: MapMessage) {
    const cached = messages.get(id)
    try {
      // The console may have cached the post while it was pending, and one that was taken may have gone out again.
      const force = cached && (!isLive(cached) || (!!cached.successful && !successful))
      await messages.fetch({ id, summary: true, matchedon, force })
    } catch (error) {
      if (!isRefusal(error)) throw error
      messages.removeFromCache({ id })
    }
  }

  /** One post that fails is left out, so that it can't block the list. */
  async function fetchBatch(batch: MapMessage[]) {
    const results = await Promise.allSettled(batch.map(fetchPost))
    const failed = results.filter((result) => result.status === 'rejected')
    if (failed[0] && failed.length === batch.length) throw failed[0].reason
  }

  async function cover(count: number) {
    const request = requests.next()
    const all = entries()
    busy = true
    failure.value = undefined
    try {
      while (position < Math.min(count, all.length)) {
        await fetchBatch(all.slice(position, position + BATCH_SIZE))
        if (requests.isStale(request)) return
        position += BATCH_SIZE
      }
    } catch (error) {
      if (requests.isStale(request)) return
      failure.value = error
    }
    busy = false
    covered.value = all.slice(0, position)
    ended.value = position >= all.length
    version.value++
  }

  watch(
    entries,
    (now, before) => {
      if (now.length === before?.length && now.every(({ id }, index) => id === before[index]?.id)) return
      position = 0
      ended.value = false
      void cover(options.firstCount(now) + BATCH_SIZE)
    },
    { immediate: true },
  )
  onScopeDispose(requests.next)

  const records = computed(() => {
    const candidates = covered.value.flatMap((entry) => {
      const post = messages.get(entry.id)
      return post ? { entry, post } : []
    })
    return selectPosts(candidates, { searching: options.searching(), myid: myid.value })
  })

  return reactive({ records, ended, version, failure, loadMore: () => busy || cover(position + BATCH_SIZE) })
}
