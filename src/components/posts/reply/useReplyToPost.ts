import { computed, shallowRef } from 'vue'
import { isOutcomeUnknown, SupersededError } from '@/api/errors'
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
import { useVisitorSignIn } from './useVisitorSignIn'

interface WrittenReply {
  /** The post's. */
  id: number
  text: string
  /** The address that a visitor has given. */
  email?: string | null
}

// The reply boxes and the layout share one stored reply, so they take turns.
let underWay: Promise<boolean> | undefined

/** What has gone out last: the box in which it stands may not be the one that sent it. */
const lastSent = shallowRef<WrittenReply>()

export function useReplyToPost() {
  const auth = useAuthStore()
  const chats = useChatsStore()
  const messages = useMessagesStore()
  const reply = useReplyStore()
  const showChat = useShowChat()
  const signIn = useVisitorSignIn()
  const { loggedIn, myid, myGroup, fetchMe } = useMe()

  // Kept in the store, so that a reply that may have arrived is looked for after a restart too.
  const unconfirmed = computed({
    get: () => reply.unconfirmed,
    set: (attempt) => reply.setUnconfirmed(attempt),
  })
  const { send } = useSendMessage(unconfirmed)

  const sayNotSent = (text: string) => showToast({ title: 'Reply not sent', text, variant: 'info' })

  async function joinIfNeeded({ groups }: Message, userid: number) {
    const last = groups?.at(-1)
    if (!last) return
    await fetchMe(['groups'])
    if (!groups?.some(({ groupid }) => myGroup(groupid)))
      await auth.joinGroup({ userid, groupid: last.groupid })
  }

  async function openChat(post: Message, userid: number, me: number) {
    try {
      await joinIfNeeded(post, me)
      return await chats.openChatToUser({ userid })
    } catch (error) {
      // Whatever the server has done of this, the reply is not sent.
      throw isOutcomeUnknown(error) ? new Error('The chat did not open') : error
    }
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
      sayNotSent("That's your own post, so you can't reply to it.")
      return false
    }

    const roomid = await openChat(post, userid, me)
    await send(roomid, { message: untwem(text), refmsgid: id })
    reply.clear()
    lastSent.value = pending
    messages.fetch({ id, force: true }).catch(logFailure('Reply count not refreshed'))
    showChat(roomid)
    return true
  }

  async function sendWritten({ id, text, email }: WrittenReply): Promise<boolean> {
    reply.set({ replyMsgId: id, replyMessage: text, replyingAt: Date.now() })
    if (!loggedIn.value) await signIn(email)
    try {
      return await sendStored()
    } catch (error) {
      if (loggedIn.value && !(error instanceof SupersededError)) throw error
    }

    // The sign-in has expired.
    if (!loggedIn.value) await signIn()
    if (loggedIn.value && !reply.pending()) sayNotSent('You have logged in as somebody else.')
    return sendStored()
  }

  /**
   * Sends a reply to its poster once its writer is signed in, or else the stored one, and resolves to whether it
   * did. One that is written while another is on its way goes out after it.
   */
  async function replyToPost(written?: WrittenReply): Promise<boolean> {
    if (underWay && !written) return false
    while (underWay) await underWay.catch(() => {})
    underWay = (written ? sendWritten(written) : sendStored()).finally(() => (underWay = undefined))
    return underWay
  }

  return { replyToPost, lastSent }
}
