import { computed, onScopeDispose, reactive, shallowRef, watch } from 'vue'
import { isRefusal } from '@/api/errors'
import { useMe } from '@/composables/useMe'
import type { ListSource } from '@/composables/usePagedList'
import type { MapMessage } from '@/records/message'
import { RequestCounter } from '@/store/helpers/RequestCounter'
import { useMessagesStore } from '@/store/messages'
import { logFailure } from '@/utils/logFailure'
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

  /**
   * The console may have cached the post while it was pending, and it may have been taken since, or put up again. To whom
   * a thing is promised, only the post itself says.
   */
  function isOutdated({ id, successful, promised }: MapMessage) {
    const cached = messages.get(id)
    if (!cached) return false
    return !isLive(cached) || !cached.successful !== !successful || !!(cached.promised || promised)
  }

  async function fetchPost(entry: MapMessage) {
    const { id, matchedon } = entry
    try {
      await messages.fetch({ id, summary: true, matchedon, force: isOutdated(entry) })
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
    busy = true
    failure.value = undefined
    try {
      while (position < Math.min(count, entries().length)) {
        await fetchBatch(entries().slice(position, position + BATCH_SIZE))
        if (requests.isStale(request)) return
        position += BATCH_SIZE
      }
    } catch (error) {
      if (requests.isStale(request)) return
      failure.value = error
    }
    busy = false
    covered.value = entries().slice(0, position)
    ended.value = position >= entries().length
    version.value++
  }

  watch(
    entries,
    (now, before) => {
      if (now.length === before?.length && now.every(({ id }, index) => id === before[index]?.id)) {
        const fetched = now.slice(0, position)
        if (!busy) covered.value = fetched
        return void fetchBatch(fetched.filter(isOutdated)).catch(logFailure('Posts not read again'))
      }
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
