import { computed } from 'vue'
import { useSendMessage } from '@/components/chat/useSendMessage'
import { useShowChat } from '@/components/chat/useShowChat'
import { useMe } from '@/composables/useMe'
import type { Message } from '@/records/message'
import { useAuthStore } from '@/store/auth'
import { useChatsStore } from '@/store/chats'
import { useMessagesStore } from '@/store/messages'
import { useReplyStore } from '@/store/reply'
import { untwem } from '@/utils/emoji'
import { logFailure } from '@/utils/logFailure'
import { posterIdOf } from '@/utils/posts'
import { showToast } from '@/utils/toasts'

// The reply box and the layout both send the stored reply after a sign-in, and only one of them may.
let sending = false

export function useReplyToPost() {
  const auth = useAuthStore()
  const chats = useChatsStore()
  const messages = useMessagesStore()
  const reply = useReplyStore()
  const showChat = useShowChat()
  const { loggedIn, myid, myGroup, fetchMe } = useMe()

  // Kept in the store, so that a reply that may have arrived is looked for after a restart too.
  const unconfirmed = computed({
    get: () => reply.unconfirmed,
    set: (attempt) => reply.setUnconfirmed(attempt),
  })
  const { send } = useSendMessage(unconfirmed)

  async function joinIfNeeded({ groups }: Message, userid: number) {
    const last = groups?.at(-1)
    if (!last) return
    await fetchMe(['groups'])
    if (!groups?.some(({ groupid }) => myGroup(groupid)))
      await auth.joinGroup({ userid, groupid: last.groupid })
  }

  async function sendStored(): Promise<boolean> {
    const pending = reply.pending()
    const me = myid.value
    if (!pending || !me || !loggedIn.value) return false
    const { id, text } = pending

    if (!messages.get(id)?.fromuser) await messages.fetch({ id })
    const post = messages.get(id)
    const userid = post && posterIdOf(post)
    if (!post || !userid) throw new Error('The poster is not known')
    if (userid === me) {
      reply.clear()
      showToast({
        title: 'Reply not sent',
        text: "That's your own post, so you can't reply to it.",
        variant: 'info',
      })
      return false
    }

    await joinIfNeeded(post, me)
    const roomid = await chats.openChatToUser({ userid })
    await send(roomid, { message: untwem(text), refmsgid: id })
    reply.clear()
    messages.fetch({ id, force: true }).catch(logFailure('Reply count not refreshed'))
    showChat(roomid)
    return true
  }

  /**
   * Sends the stored reply to the poster, and resolves to whether it did. No other call sends anything
   * meanwhile, also while `prepare` runs, which can store the reply and wait for a sign-in.
   */
  async function replyToPost(prepare?: () => Promise<unknown>): Promise<boolean> {
    if (sending) return false
    sending = true
    try {
      await prepare?.()
      return await sendStored()
    } finally {
      sending = false
    }
  }

  return { replyToPost }
}
