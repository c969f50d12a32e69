import { computed, reactive, watch } from 'vue'
import { useMe } from '@/composables/useMe'
import { usePagedList } from '@/composables/usePagedList'
import { useShown } from '@/composables/useShown'
import type { ChatMessage } from '@/records/chat'
import { useChatMessagesStore } from '@/store/chatmessages'
import { useChatsStore } from '@/store/chats'
import { compareTimes } from '@/utils/compareTimes'
import { logFailure } from '@/utils/logFailure'
import { useOutgoingMessage } from '../useOutgoingMessage'
import { chatCollate } from './chatCollate'

const PAGE_SIZE = 30

/** A chat's messages, collated, with the list that pages back through them and takes in new ones. */
export function useChatMessages(chatid: number) {
  const chats = useChatsStore()
  const store = useChatMessagesStore()
  const { myid } = useMe()
  const shown = useShown()

  const pages = usePagedList({
    fetch: (page) => store.fetch({ chatid, ...page }),
    get: (id) => store.get(chatid, id),
    limit: PAGE_SIZE,
  })
  void pages.loadMore()

  const cached = computed(() => store.getMessages(chatid))
  const hasBegun = computed(() => pages.ended || pages.records.length > 0)
  // A message that a volunteer has let through belongs between older ones.
  const listed = computed(() => {
    const ids = new Set(pages.records.map(({ id }) => id))
    return cached.value.filter(({ id }) => ids.has(id))
  })
  // What this device remembers shows until the first page has come.
  const chatmessages = computed(() =>
    chatCollate(hasBegun.value ? listed.value : cached.value.slice(-PAGE_SIZE)),
  )

  /** Takes in what the store has, but for what is older than an unfinished list: there, some may be missing. */
  function addCached(upTo?: ChatMessage) {
    const [oldest] = pages.ended ? [] : listed.value
    const messages = cached.value.slice(oldest && cached.value.indexOf(oldest))
    pages.add(...messages.slice(0, upTo && messages.indexOf(upTo)).reverse())
  }

  // Sending fetches the newest messages into the store, from whichever screen it is done.
  watch(
    () => cached.value.at(-1),
    (newest) => hasBegun.value && newest?.userid === myid.value && addCached(),
  )

  /** Volunteers have let messages through that may stand far back. Newer ones are held back as usual. */
  async function addLetThrough() {
    await store.refetch({ chatid })
    if (listed.value.length) addCached(listed.value.at(-1))
  }

  function lacksLatest() {
    const lastdate = chats.get(chatid)?.lastdate
    const newest = (pages.newCount ? cached : listed).value.at(-1)
    return compareTimes(lastdate, newest?.date) > 0
  }

  /** The last message from here is still held, or not known to have been read. */
  function awaitsNews() {
    const own = listed.value.findLast(({ userid }) => userid === myid.value)
    return !!own && (!!own.reviewrequired || !own.seenbyall)
  }

  // The chat's record is stamped at each fetch, so a check that has failed is made again after the next one.
  // The unread count also rises for an older message that a volunteer has let through.
  watch(
    [() => chats.get(chatid)?.unseen ?? 0, () => chats.get(chatid)?.addedToStore, hasBegun],
    ([unseen], [unseenBefore]) => {
      const added = unseen - unseenBefore
      if (!hasBegun.value) return
      if (added <= 0 && !lacksLatest()) {
        if (shown.value && awaitsNews()) void store.refetch({ chatid })
        return
      }
      if (added > (lacksLatest() ? 1 : 0)) void addLetThrough()
      pages.checkForNew().catch(logFailure('Not checked for new messages'))
    },
  )

  const sending = useOutgoingMessage(chatid)
  const list = reactive({
    records: computed(() => [...(sending.value ? [sending.value] : []), ...chatmessages.value.toReversed()]),
    ended: computed(() => pages.ended),
    version: computed(() => pages.version),
    failure: computed(() => pages.failure),
    newCount: computed(() => pages.newCount),
    loadMore: pages.loadMore,
    showNew: pages.showNew,
  })

  return { chatmessages, list }
}
