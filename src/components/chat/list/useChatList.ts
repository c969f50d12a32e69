import { computed, ref, watch } from 'vue'
import { useLoad } from '@/composables/useLoad'
import { onLeave } from '@/composables/useShown'
import type { ChatRoom } from '@/records/chat'
import { chatTypes, FIRST_DAY, useChatsStore } from '@/store/chats'
import { logFailure } from '@/utils/logFailure'

const mentions = ({ name, snippet }: ChatRoom, term: string) =>
  [name, snippet].some((text) => text?.toLowerCase().includes(term.toLowerCase()))

/** The chats to list, narrowed by what is typed into `search`. */
export function useChatList() {
  const chats = useChatsStore()
  const search = ref('')
  const showingOlder = ref(false)

  const term = computed(() => search.value.trim())
  const sentTerm = ref('')
  const listing = useLoad(
    () => {
      if (sentTerm.value) return { search: sentTerm.value, summary: true }
      return showingOlder.value ? { age: FIRST_DAY } : {}
    },
    (query) => chats.listChats(query),
  )
  const loading = computed(() => listing.status === 'loading')

  // One search runs at a time, and only the latest text waits behind it. An emptied box doesn't wait.
  watch([term, loading], () => {
    if (!term.value || !loading.value) sentTerm.value = term.value
  })

  const listed = computed(() => {
    const types = chatTypes()
    const all = chats.getAll.filter(({ chattype }) => types.includes(chattype))
    if (!term.value) return all
    // Names and snippets give a first answer while the server searches the messages.
    const found = sentTerm.value === term.value && listing.status === 'ready' && new Set(chats.found)
    return all.filter((chat) => (found ? found.has(chat.id) : mentions(chat, term.value)))
  })

  // Other screens expect the usual list in the store.
  onLeave(() => {
    if (sentTerm.value || showingOlder.value) chats.listChats({}).catch(logFailure('Chats not listed'))
  })

  return { search, term, showingOlder, listing, loading, listed }
}
