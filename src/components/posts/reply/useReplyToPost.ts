import { shallowReactive } from 'vue'
import { ExplainedError, isRefusal, SupersededError } from '@/api/errors'
import { useShowChat } from '@/components/chat/useShowChat'
import { outcomeMeanwhile } from '@/components/myposts/postState'
import { useMe } from '@/composables/useMe'
import { useMessagesStore } from '@/store/messages'
import { useReplyStore, type Reply } from '@/store/reply'
import { timeOf } from '@/utils/compareTimes'
import { inTurn } from '@/utils/inTurn'
import { logFailure } from '@/utils/logFailure'
import { showToast } from '@/utils/toasts'
import { sayNotSent } from './sayNotSent'
import { usePosterChat } from './usePosterChat'
import { useReplacedReply } from './useReplacedReply'
import { useReplyWriter, type Writer } from './useReplyWriter'
import { useVisitorSignIn } from './useVisitorSignIn'

/** A press on Send. */
interface Press {
  /** Who was signed in. */
  userid?: number
  /** The address that a visitor has given. */
  email?: string | null
  /** Runs a step unless the post has changed so that the reply must not go out. */
  decide?: (step: () => Promise<boolean>) => Promise<boolean>
}

/** No other tab opens and sends a stored reply in so short a time. */
const QUICK_MS = 500

// The reply boxes and the layout share one stored reply, so they take turns.
let underWay: { reply: Reply; sending: Promise<boolean> } | undefined

/** The last reply that has gone out to each post. Its box may have been opened again, or be on a page that was left. */
export const sentReplies = shallowReactive(new Map<number, Reply>())

const isSame = (one?: Reply, other?: Reply) => one?.id === other?.id && one?.text === other?.text

/**
 * Takes a reply from the press on Send to its poster. The store says in which states it can be meanwhile.
 *
 * 1. `sendWritten` stores the reply, and looks whether its post has been taken.
 * 2. `signInAndSend` lets a visitor sign in, and a member whose sign-in turns out to have ended.
 * 3. `deliver` puts it into the chat with the poster, unless it is there already. Tabs take turns for this.
 *
 * A reply that still waits when a members' page opens, or when somebody signs in on it, goes out through `sendStored`. So
 * does that of a visitor who signs in by a mailed link. Their first tab sees the sign-in too, and finds it in the chat.
 */
export function useReplyToPost() {
  const messages = useMessagesStore()
  const reply = useReplyStore()
  const { joinIfNeeded, findPoster, sendToPoster } = usePosterChat()
  const { noteReplaced } = useReplacedReply()
  const { claimReply } = useReplyWriter()
  const { signIn, afterWelcome } = useVisitorSignIn()
  const showChat = useShowChat()
  const { loggedIn, myid } = useMe()

  /**
   * Sends a reply that somebody has written, or else the stored one, and resolves to whether it has gone out. One that
   * is written while another is on its way goes out after it.
   */
  async function replyToPost(written?: Reply, press: Press = {}): Promise<boolean> {
    if (underWay && !written) return false
    while (underWay) {
      if (isSame(written, underWay.reply)) return underWay.sending
      await underWay.sending.catch(() => {})
    }
    const next = written ?? (loggedIn.value ? reply.pending() : undefined)
    if (!next) return false
    const sending = (written ? sendWritten(written, press) : sendStored())
      .catch((error) => {
        // It would be refused again, or its writer has to know first what has become of the post.
        if (isRefusal(error) || error instanceof ExplainedError) reply.keep(next.id)
        throw error
      })
      .finally(() => (underWay = undefined))
    underWay = { reply: next, sending }
    return sending
  }

  async function sendWritten(written: Reply, { userid, email, decide = (step) => step() }: Press) {
    const pressedAt = Date.now()
    // Somebody who is signed in is its writer, whatever address they had typed before.
    const writer: Writer = userid ? { id: userid } : { email }
    // It may have gone out from another tab since the first press.
    const sentSince = isSame(written, reply.pending()) ? reply.replyingAt! : pressedAt

    const tellOfReplaced = noteReplaced(written.id)
    reply.set({
      replyMsgId: written.id,
      replyMessage: written.text,
      replyingAt: pressedAt,
      replyEmail: writer.email,
      replyWriter: writer.id,
    })
    try {
      return await decide(() => signInAndSend(written, writer, pressedAt, sentSince))
    } finally {
      tellOfReplaced()
    }
  }

  async function signInAndSend(written: Reply, writer: Writer, pressedAt: number, sentSince: number) {
    for (let hadToWait = !writer.id || !loggedIn.value; ; hadToWait = true) {
      const post = messages.get(written.id)
      if (!loggedIn.value) await signIn(writer.email, async () => post && joinIfNeeded(post))
      if (!loggedIn.value) return false
      try {
        return await inTurn('reply', async () => {
          if (!(await claimReply(written.id, writer))) return false
          if (hadToWait) await refuseIfTaken(written.id, pressedAt)
          const mayBeThere = hadToWait || Date.now() - sentSince > QUICK_MS
          return deliver(written, mayBeThere ? sentSince : undefined)
        })
      } catch (error) {
        // Only an expired sign-in is worth another try.
        if (loggedIn.value && !(error instanceof SupersededError)) throw error
      }
    }
  }

  /** Another tab may send or change the stored reply meanwhile. */
  const sendStored = () =>
    inTurn('reply', async () => {
      const stored = reply.pending()
      const { replyWriter: id, replyEmail: email, replyingAt } = reply
      if (!stored || !(await claimReply(stored.id, { id, email }))) return false
      // Nobody knows what its writer had seen of the post.
      await refuseIfTaken(stored.id)
      return deliver(stored, replyingAt!, () => isSame(stored, reply.pending()))
    })

  /** While a reply waits, somebody else may get the thing. The next press sends the reply all the same. */
  async function refuseIfTaken(id: number, since = 0) {
    await messages.fetchWhole(id)
    const post = messages.get(id)
    if (post?.outcomes?.some(({ timestamp }) => timeOf(timestamp) > since)) throw outcomeMeanwhile(post)
  }

  async function deliver(written: Reply, sentSince?: number, isWanted?: () => boolean) {
    const { id, text } = written
    if ((await findPoster(id)) === myid.value) {
      reply.drop()
      sayNotSent("That's your own post, so you can't reply to it.")
      return false
    }
    const wasPressedEarlier = reply.replyingAt! < performance.timeOrigin
    const roomid = await sendToPoster(written, sentSince, isWanted)
    if (!roomid) return false
    // What was typed since then stays for its box.
    if (reply.textFor(id) === text) reply.noteSent(id)
    sentReplies.set(id, written)
    messages.fetch({ id, force: true }).catch(logFailure('Reply count not refreshed'))
    afterWelcome(() => {
      // Whoever has opened the app again since they pressed Send may be writing something else.
      const isBusy = wasPressedEarlier && document.activeElement?.matches('input, textarea')
      if (isBusy || !showChat(roomid))
        showToast({ title: 'Your reply', text: "We've sent your message.", variant: 'success' })
    })
    return true
  }

  return { replyToPost }
}
