import { createEventHook, createInjectionState } from '@vueuse/core'
import { computed } from 'vue'
import { useLoad } from '@/composables/useLoad'
import { useMe } from '@/composables/useMe'
import { usePoll } from '@/composables/usePoll'
import { fetchProfile } from '@/composables/useProfile'
import type { ChatRoom } from '@/records/chat'
import type { ModeratedUser } from '@/records/member'
import { useChatMessagesStore } from '@/store/chatmessages'
import { useChatsStore } from '@/store/chats'
import { useUserStore } from '@/store/user'
import { logFailure } from '@/utils/logFailure'
import { otherUserIdOf, partyOf } from '@/utils/parties'
import { useFreshHandovers } from '../handover/useFreshHandovers'
import { useChatMessages } from './useChatMessages'

const POLL_INTERVAL_MS = 10_000

const [useChat, injectChat] = createInjectionState((id: number, pov?: number) => {
  const chats = useChatsStore()
  const store = useChatMessagesStore()
  const users = useUserStore()
  const { myid, modMode } = useMe()

  const load = useLoad(
    () => id,
    () => chats.fetch({ id }),
    { cached: () => chats.get(id) },
  )
  // A refresh of one's own list drops other people's chats from the store, also while a moderator reads one.
  const chat = computed<ChatRoom | undefined>((before) => load.data ?? (pov ? before : undefined))
  const { chatmessages, list } = useChatMessages(id)

  const otheruserid = computed(
    () => chat.value && otherUserIdOf(chat.value, pov ?? myid.value, modMode.value),
  )
  const profile = useLoad(() => otheruserid.value, fetchProfile)
  const otheruser = computed<ModeratedUser | undefined>(
    () => users.get(otheruserid.value) ?? (chat.value && partyOf(chat.value, otheruserid.value)),
  )

  // Somebody who has a chat open expects an answer sooner than the list's poll would bring it.
  usePoll(
    async () => {
      if (!chat.value || document.hidden) return
      if (profile.status === 'failed') void profile.reload()
      await chats.fetch({ id })
    },
    POLL_INTERVAL_MS,
    { later: true },
  )

  const showsPromise = computed(
    () => (!pov || pov === myid.value) && chatmessages.value.some(({ type }) => type === 'Promised'),
  )
  useFreshHandovers(() => (showsPromise.value ? chatmessages.value.at(-1)!.id : undefined))

  const latestWanted = createEventHook()
  const scrollToLatest = () => void latestWanted.trigger()

  /** Shows the newest message, and brings the chat's entry in the list up to date. */
  function showLatest() {
    scrollToLatest()
    chats.fetch({ id }).catch(logFailure('Chat not refreshed'))
  }

  return {
    id,
    pov,
    load,
    chat,
    chatmessages,
    list,
    otheruser,
    chatusers: computed(() => store.getUsers(id)),
    spammer: computed(() => {
      const report = otheruser.value?.spammer
      return !!report && report.collection !== 'Whitelisted'
    }),
    onShowLatest: latestWanted.on,

    scrollToLatest,
    showLatest,

    async markRead() {
      if (!chat.value?.unseen) return
      await chats.markSeen({ id })
      showLatest()
    },
  }
})

/**
 * `useChat(id, pov?)` loads one chat for a view and all the components in it, which read it with `useOpenChat`.
 * `pov` is the user from whose side a moderator reads it. A view of another chat needs another `key`.
 */
export { useChat }

export const useOpenChat = () => injectChat()!

/** The same for a message that may stand alone, as in the review queue. */
export const useChatAround = () => injectChat()
