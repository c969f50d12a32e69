import { useDocumentVisibility, watchDebounced } from '@vueuse/core'
import { computed, nextTick, onScopeDispose, provide, ref, shallowRef, watch, type Ref } from 'vue'
import type { MessageSearchQuery } from '@/api/MessageAPI'
import type { Context } from '@/records/common'
import type { Message, PostCollection } from '@/records/message'
import type { WorkCounter } from '@/records/work'
import { useAuthStore } from '@/store/auth'
import { useMessagesStore } from '@/store/messages'
import { logFailure } from '@/utils/logFailure'
import { arrivalOf } from '@/utils/posts'
import { KEEP_MOUNTED } from '@/composables/useKeepMounted'
import { useMe } from '@/composables/useMe'

interface QueueOptions {
  collection: PostCollection | 'Edit'
  groupid: Ref<number | null>
  /** The counts whose rise means that there is something new. */
  work?: WorkCounter[]
  /** How many posts one fetch brings. */
  limit?: number
  /** A search takes the place of the queue. */
  search?: Ref<PostSearch | null>
}

/** By the words of a post, by its poster, or one post by its id. */
export type PostSearch = Pick<MessageSearchQuery, 'subaction' | 'search' | 'exactonly'> | { id: string }

export type MessagesPage = ReturnType<typeof useMessagesPage>

// A post brings much of its poster along: more at once would make an old phone stutter.
const LIMIT = 5

/** The posts of a moderators' queue, fetched a page at a time. */
export function useMessagesPage({ collection, groupid, work, limit = LIMIT, search }: QueueOptions) {
  const messages = useMessagesStore()
  const auth = useAuthStore()
  const { myGroups, amAModOn, fetchMe } = useMe()

  const context = shallowRef<Context | null>(null)
  // Edits and search results can be in any collection: they are what the queue's own fetches brought.
  const fetched = ref(new Set<number>())
  // A new list has a new loader.
  const listKey = ref(0)
  const loaded = ref(false)
  const ended = ref(false)

  const groupids = computed(() =>
    groupid.value ? [groupid.value] : myGroups.value.map(({ id }) => id).filter(amAModOn),
  )

  const list = computed<Message[]>(() => {
    const byCollection = collection !== 'Edit' && !search?.value
    const posts = byCollection
      ? messages.getByCollection(collection, groupids.value)
      : [...fetched.value].flatMap((id) => messages.get(id) ?? [])
    // A sort looks at each post many times over, and to read a time takes long.
    const times = new Map(posts.map((post) => [post, arrivalOf(post)]))
    return posts.sort((a, b) => times.get(b)! - times.get(a)!)
  })

  async function fetchPage(from: Context | null, size: number): Promise<Message[]> {
    const page = { groupid: groupid.value, context: from, limit: size }
    const asked = search?.value
    if (!asked) return messages.fetchMessages({ collection, summary: false, ...page })
    if (!('id' in asked)) return messages.fetchMessages({ ...asked, ...page })
    if (fetched.value.size) return []
    await messages.fetch({ id: asked.id, messagehistory: true })
    return [messages.get(asked.id)].flatMap((post) => post ?? [])
  }

  /** Loads the next page; false at the end of the list. */
  async function loadMore(size = limit): Promise<boolean> {
    const key = listKey.value
    const posts = await fetchPage(context.value, size)
    if (key !== listKey.value) return true
    context.value = messages.getContext
    for (const { id } of posts) fetched.value.add(id)
    loaded.value = true
    ended.value = !posts.length
    return posts.length > 0
  }

  /** Empties the list; its new loader begins with the newest post. */
  function restart() {
    messages.clear()
    messages.clearContext()
    fetched.value = new Set()
    context.value = null
    loaded.value = false
    ended.value = false
    listKey.value++
  }

  async function loadAll() {
    const key = listKey.value
    while (key === listKey.value && (await loadMore(1000)));
  }

  // The newest come on top; where the list goes on at its end stays as it is.
  async function fetchNew(rise: number) {
    const posts = await fetchPage(null, Math.max(limit, rise))
    for (const { id } of posts) fetched.value.add(id)
  }

  const refresh = (part: 'work' | 'groups') => fetchMe([part], true).catch(logFailure('No fresh counts'))

  // While the phone was in a pocket, others may have dealt with what is listed. What somebody writes stays.
  function startAnewAfterBreaks(waiting: Ref<number>) {
    const atWork = new Set<symbol>()
    provide(KEEP_MOUNTED, atWork)
    let before = 0
    let left = false
    onScopeDispose(() => (left = true))
    watch(useDocumentVisibility(), async (visibility) => {
      if (visibility === 'hidden') {
        before = waiting.value
        return
      }
      await refresh('work')
      if (waiting.value < before && !atWork.size && !left) restart()
    })
  }

  if (work) {
    const waiting = computed(() => work.reduce((sum, counter) => sum + (auth.work[counter] ?? 0), 0))
    watch(waiting, (count, before) => {
      if (loaded.value && count > before) void fetchNew(count - before)
    })
    startAnewAfterBreaks(waiting)
    // The names of the communities show counts too. Their long records can wait until somebody pauses.
    watchDebounced(waiting, () => refresh('groups'), { debounce: 3000 })
    // One post that came while another went leaves the count as it was.
    watch(
      () => list.value.length,
      (length) => {
        if (!length && loaded.value && waiting.value) restart()
      },
    )
  }

  watch([groupid, () => search?.value], restart)
  restart()

  // A card that goes leaves its place on the screen to the next one.
  watch(
    () => list.value.map(({ id }) => id),
    async (ids, before) => {
      if (ids.length !== before.length - 1) return
      const place = before.findIndex((id, i) => id !== ids[i])
      const card = document.getElementById(`post-${before[place]}`)
      const { top, bottom } = card?.getBoundingClientRect() ?? { top: 0, bottom: 0 }
      const wasInView = bottom > 0 && top < innerHeight
      await nextTick()
      if (wasInView && ids[place])
        document.getElementById(`post-${ids[place]}`)?.scrollIntoView({ block: 'start' })
    },
    { flush: 'pre' },
  )

  return { list, loadMore, loadAll, listKey, ended }
}
