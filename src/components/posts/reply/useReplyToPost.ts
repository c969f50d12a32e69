import { computed, shallowRef } from 'vue'
import { SupersededError } from '@/api/errors'
import { useSendMessage } from '@/components/chat/useSendMessage'
import { useShowChat } from '@/components/chat/useShowChat'
import { useBreakpoint } from '@/composables/useBreakpoint'
import { useMe } from '@/composables/useMe'
import { useIsSeen } from '@/composables/useShown'
import { useMessagesStore } from '@/store/messages'
import { useReplyStore } from '@/store/reply'
import { untwem } from '@/utils/emoji'
import { logFailure } from '@/utils/logFailure'
import { posterIdOf } from '@/utils/posts'
import { showToast } from '@/utils/toasts'
import { usePosterChat } from './usePosterChat'
import { useVisitorSignIn } from './useVisitorSignIn'

interface Reply {
  /** The post's. */
  id: number
  text: string
}

// The reply boxes and the layout share one stored reply, so they take turns.
let underWay: Promise<boolean> | undefined

/** The reply that is being sent, or has gone out last. Its box may have been closed and opened again. */
const latest = shallowRef<Reply & { sent?: boolean }>()

const isSame = (one?: Reply, other?: Reply) => one?.id === other?.id && one?.text === other?.text

export function useReplyToPost() {
  const messages = useMessagesStore()
  const reply = useReplyStore()
  const openChat = usePosterChat()
  const showChat = useShowChat()
  const signIn = useVisitorSignIn()
  const { sm } = useBreakpoint()
  const { loggedIn, myid } = useMe()
  const isSeen = useIsSeen()

  // Kept in the store, so that a reply that may have arrived is looked for after a restart too.
  const unconfirmed = computed({
    get: () => reply.unconfirmed,
    set: (attempt) => reply.setUnconfirmed(attempt),
  })
  const { send } = useSendMessage(unconfirmed)

  const contentOf = ({ id, text }: Reply) => ({ message: untwem(text), refmsgid: id })
  const sayNotSent = (text: string) => showToast({ title: 'Reply not sent', text, variant: 'info' })

  /** A reply that had to wait may have been sent from another tab, so it is looked for first. */
  function expectInChat() {
    const pending = reply.pending()
    if (!pending || unconfirmed.value) return
    unconfirmed.value = { content: contentOf(pending), afterId: 0, sentAt: reply.replyingAt! }
  }

  async function sendStored(): Promise<boolean> {
    const pending = reply.pending()
    if (!pending || !loggedIn.value) return false
    const { id } = pending

    if (!messages.get(id)?.fromuser) await messages.fetch({ id })
    const post = messages.get(id)
    const userid = post && posterIdOf(post)
    if (!post || !userid) throw new Error('The poster is not known')
    if (userid === myid.value) {
      reply.clear()
      sayNotSent("That's your own post, so you can't reply to it.")
      return false
    }

    const roomid = await openChat(post, userid)
    await send(roomid, contentOf(pending))
    reply.clear()
    latest.value = { ...pending, sent: true }
    messages.fetch({ id, force: true }).catch(logFailure('Reply count not refreshed'))
    // Whoever has gone on may be writing something that another page would take away.
    if (isSeen() || sm()) showChat(roomid)
    else showToast({ title: 'Your reply', text: "We've sent your message.", variant: 'success' })
    return true
  }

  async function sendWritten({ id, text }: Reply, email?: string | null): Promise<boolean> {
    reply.set({ replyMsgId: id, replyMessage: text, replyingAt: Date.now() })
    if (!loggedIn.value) {
      await signIn(email)
      expectInChat()
    }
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
  async function replyToPost(written?: Reply, email?: string | null): Promise<boolean> {
    if (underWay && !written) return false
    while (underWay) {
      if (isSame(written, latest.value)) return underWay
      await underWay.catch(() => {})
    }
    expectInChat()
    latest.value = written ?? reply.pending()
    underWay = (written ? sendWritten(written, email) : sendStored()).finally(() => {
      underWay = undefined
      if (!latest.value?.sent) latest.value = undefined
    })
    return underWay
  }

  return { replyToPost, latest }
}
