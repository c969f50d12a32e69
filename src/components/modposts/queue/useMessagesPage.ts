import { computed, type MaybeRefOrGetter, type Ref } from 'vue'
import { isRefusal } from '@/api/errors'
import type { MessageSearchQuery } from '@/api/MessageAPI'
import { useReadAgain } from '@/composables/useReadAgain'
import { useMe } from '@/composables/useMe'
import { usePagedList } from '@/composables/usePagedList'
import type { Page } from '@/records/common'
import type { Message } from '@/records/message'
import type { PostCollection } from '@/records/post'
import type { WorkCounter } from '@/records/work'
import { useAuthStore } from '@/store/auth'
import { useMessagesStore } from '@/store/messages'
import { awaitsReview } from '../edits/edits'

interface QueueOptions {
  collection: PostCollection | 'Edit'
  groupid: Ref<number | null>
  /** The counts whose rise means that there is something new. */
  work?: WorkCounter[]
  /** How many posts one fetch brings. */
  limit?: MaybeRefOrGetter<number>
  /** A search takes the place of the queue. */
  search?: Ref<PostSearch | null>
}

/** By the words of a post, by its poster, or one post by its id. */
export type PostSearch = Pick<MessageSearchQuery, 'subaction' | 'search' | 'exactonly'> | { id: string }

// Each post includes its poster's whole record, so larger pages are slow on an old phone.
export const PAGE_SIZE = 5

/** The posts of a moderators' queue, fetched a page at a time. */
export function useMessagesPage({ collection, groupid, work, limit = PAGE_SIZE, search }: QueueOptions) {
  const messages = useMessagesStore()
  const auth = useAuthStore()
  const { anyGroups, amAModOn, fetchMe } = useMe()
  const waiting = computed(() => work?.reduce((sum, counter) => sum + (auth.work[counter] ?? 0), 0) ?? 0)

  // Until one's own communities are known, show every post that the server sends.
  const isShown = (id: number) => (groupid.value ? id === groupid.value : !anyGroups.value || amAModOn(id))

  /** A post can be in several collections, on one community each. This is the one that brought it here. */
  const entryHere = ({ groups }: Message) =>
    groups?.find((entry) => entry.collection === collection && isShown(entry.groupid))

  function belongs(post: Message) {
    // Edits and search results can be in any collection.
    if (collection === 'Edit') return awaitsReview(post)
    return !!search?.value || !post.groups || !!entryHere(post)
  }

  async function fetchById(id: string): Promise<Page<Message>> {
    try {
      await messages.fetch({ id, messagehistory: true })
    } catch (error) {
      if (!isRefusal(error)) throw error
      return { records: [], context: null }
    }
    const post = messages.get(id)
    return { records: post ? [post] : [], context: null }
  }

  const queue = usePagedList({
    query: () => ({ groupid: groupid.value, ...(search?.value ?? { collection, summary: false }) }),
    fetch: (query) => ('id' in query ? fetchById(query.id) : messages.fetchMessages(query)),
    get: messages.get,
    belongs,
    count: work && (() => waiting.value),
    limit,
  })

  if (work) useReadAgain(() => fetchMe(['work'], true), { always: () => true, first: true })

  /** The community that a post's card is about. */
  const groupOf = (post: Message) => groupid.value ?? entryHere(post)?.groupid
  return Object.assign(queue, { groupOf })
}
