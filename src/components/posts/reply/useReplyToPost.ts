import { computed, shallowReactive, shallowRef } from 'vue'
import { isRefusal, SupersededError } from '@/api/errors'
import { useSendMessage } from '@/components/chat/useSendMessage'
import { useShowChat } from '@/components/chat/useShowChat'
import { outcomeMeanwhile } from '@/components/myposts/postState'
import { useMe } from '@/composables/useMe'
import type { SendAttempt } from '@/records/chat'
import { useMessagesStore } from '@/store/messages'
import { useReplyStore } from '@/store/reply'
import { useUserStore } from '@/store/user'
import { timeOf } from '@/utils/compareTimes'
import { ownsAddress } from '@/utils/emails'
import { twem, untwem } from '@/utils/emoji'
import { inTurn } from '@/utils/inTurn'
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

/** A press on Send. */
interface Press {
  /** Who was signed in. */
  userid?: number
  /** The address that a visitor has given. */
  email?: string | null
  /** Runs a step unless the post has changed so that the reply must not go out. */
  decide?: (step: () => Promise<boolean>) => Promise<boolean>
}

/** Nobody knows what the writer of a stored reply had seen of the post. */
const SINCE_EVER = 1

/** No other tab opens and sends a stored reply in so short a time. */
const QUICK_MS = 500

// The reply boxes and the layout share one stored reply, so they take turns.
let underWay: { reply?: Reply; sending: Promise<boolean> } | undefined

/** The last reply that has gone out to each post. Its box may have been opened again, or be on a page that was left. */
const sent = shallowReactive(new Map<number, Reply>())

const isSame = (one?: Reply, other?: Reply) => one?.id === other?.id && one?.text === other?.text

export function useReplyToPost() {
  const messages = useMessagesStore()
  const reply = useReplyStore()
  const users = useUserStore()
  const { joinIfNeeded, openChat } = usePosterChat()
  const showChat = useShowChat()
  const { signIn, afterWelcome } = useVisitorSignIn()
  const { me, loggedIn, myid, fetchMe } = useMe()

  // A reply that had to wait may have been sent from another tab, so it is looked for first.
  const waited = shallowRef<SendAttempt>()
  // Kept in the store, so that a reply that may have arrived is looked for after a restart too.
  const unconfirmed = computed({
    get: () => reply.unconfirmed ?? waited.value,
    set(attempt) {
      waited.value = undefined
      reply.setUnconfirmed(attempt)
    },
  })
  const { send, findEarlier } = useSendMessage(unconfirmed)

  const contentOf = ({ id, text }: Reply) => ({ message: untwem(text), refmsgid: id })
  const sayNotSent = (text: string, link?: string) =>
    showToast({ title: 'Reply not sent', text, variant: 'info', link })
  const expectInChat = (waiting: Reply, sentAt: number) =>
    (waited.value = { content: contentOf(waiting), afterId: 0, sentAt })

  async function sendToPoster(written: Reply, isWanted: () => boolean): Promise<boolean> {
    const { id } = written
    if (!messages.get(id)?.fromuser) await messages.fetch({ id })
    const post = messages.get(id)
    const userid = post && posterIdOf(post)
    if (!post || !userid) throw new Error('The poster is not known')
    if (userid === myid.value) {
      reply.clear()
      sayNotSent("That's your own post, so you can't reply to it.")
      return false
    }

    const wasPressedEarlier = reply.replyingAt! < performance.timeOrigin
    const roomid = await openChat(post, userid)
    if (!(await send(roomid, contentOf(written), isWanted))) return false
    // What was typed since then stays for its box.
    if (reply.textFor(id) === written.text) reply.remove(id)
    sent.set(id, written)
    messages.fetch({ id, force: true }).catch(logFailure('Reply count not refreshed'))
    afterWelcome(() => {
      // Whoever has opened the app again since they pressed Send may be writing something else.
      const isBusy = wasPressedEarlier && document.activeElement?.matches('input, textarea')
      if (isBusy || !showChat(roomid))
        showToast({ title: 'Your reply', text: "We've sent your message.", variant: 'success' })
    })
    return true
  }

  /** While a reply waits, somebody else may get the thing. The next press sends the reply all the same. */
  async function tellOfOutcome({ id }: Reply, waitingSince: number) {
    await messages.refresh(id)
    const post = messages.get(id)
    if (!post?.outcomes?.some(({ timestamp }) => timeOf(timestamp) > waitingSince)) return
    reply.giveUp()
    throw outcomeMeanwhile(post)
  }

  /** Whoever signs in on a device may be somebody else than who wrote there. */
  async function isWriter() {
    const { replyEmail: email, replyWriter } = reply
    if (replyWriter) return replyWriter === myid.value
    if (!email) return true
    const isOwn = () => !!me.value && ownsAddress(me.value, email)
    // A sign-in may not bring all of one's addresses.
    if (!isOwn()) await fetchMe(['me'], true)
    return isOwn() || !(await users.emailIsInUse({ email }))
  }

  /**
   * Sends a reply, unless it changes before it is out. `waitingSince` is for one that couldn't go out when its author
   * pressed Send.
   */
  async function attempt(
    written: () => Reply | undefined,
    pressedAt: number,
    waitingSince?: number,
  ): Promise<boolean> {
    try {
      // All tabs see a sign-in, and may then want to send the same reply.
      return await inTurn('reply', async () => {
        const one = written()
        if (!one) return false
        // Another tab may have sent it meanwhile, and its news may still be on their way.
        const hasTakenLong = Date.now() - pressedAt > QUICK_MS
        if (waitingSince || hasTakenLong || !isSame(one, reply.pending())) expectInChat(one, pressedAt)
        if (waitingSince && !(await isWriter())) {
          reply.giveUp()
          sayNotSent(
            `${reply.replyEmail ? `You wrote it as ${reply.replyEmail}, but` : 'You'} have logged in as somebody else.`,
          )
          return false
        }
        reply.setWriter(myid.value)
        if (waitingSince) await tellOfOutcome(one, waitingSince)
        return sendToPoster(one, () => isSame(one, written()))
      })
    } catch (error) {
      if (isRefusal(error)) reply.giveUp()
      throw error
    }
  }

  /** Says that a reply has given way to one to another post, unless its last try has arrived after all. */
  async function tellOfReplaced(id: number, lastTry?: SendAttempt) {
    try {
      if (!messages.get(id)) await messages.fetch({ id })
      const post = messages.get(id)!
      if (lastTry && (await findEarlier(await openChat(post, posterIdOf(post)!), lastTry)))
        return reply.remove(id)
    } catch (error) {
      logFailure('Reply not looked for')(error)
    }
    const subject = twem(messages.get(id)?.subject ?? 'another post')
    sayNotSent(`Your reply to "${subject}" has to be sent again.`, `/message/${id}`)
  }

  async function sendWritten(
    written: Reply,
    { userid, email, decide = (step) => step() }: Press,
  ): Promise<boolean> {
    const replyingAt = Date.now()
    // Somebody who is signed in is its writer, whatever address they had typed before.
    const replyEmail = userid ? null : email
    const { replyMsgId: other, replyMessage, replyWriter, unconfirmed: lastTry } = reply
    const isUnsent = reply.pending() || (replyWriter && replyWriter === userid && replyMessage?.trim())
    // Only one reply can wait for a sign-in, a connection or another press.
    const isReplaced = isUnsent && other !== written.id
    if (isReplaced && !replyWriter) void tellOfReplaced(other!)
    const stored = { replyMsgId: written.id, replyMessage: written.text, replyingAt }
    reply.set({ ...stored, replyEmail, replyWriter: userid })
    // It is stored by now, so a reload during a slow answer doesn't lose it.
    let mayGoOut = false
    const sending = decide(async () => {
      mayGoOut = true
      return signInAndSend(written, replyingAt, userid)
    })
    return sending
      .catch((error) => {
        if (!mayGoOut) reply.giveUp()
        throw error
      })
      .finally(() => {
        // Another tab may have been sending it, and have finished by now.
        if (isReplaced && reply.unsent[other!]) void tellOfReplaced(other!, lastTry)
      })
  }

  async function signInAndSend(written: Reply, replyingAt: number, writer?: number): Promise<boolean> {
    for (let interrupted = !writer || !loggedIn.value; ; interrupted = true) {
      const post = messages.get(written.id)
      if (!loggedIn.value) await signIn(reply.replyEmail, async () => post && joinIfNeeded(post))
      if (!loggedIn.value) return false
      writer ??= myid.value
      if (writer !== myid.value) {
        sayNotSent('You have logged in as somebody else.')
        return false
      }
      try {
        return await attempt(() => written, replyingAt, interrupted ? replyingAt : undefined)
      } catch (error) {
        // Only an expired sign-in is worth another try.
        if (loggedIn.value && !(error instanceof SupersededError)) throw error
      }
    }
  }

  /**
   * Sends a reply to its poster once its writer is signed in, or else the stored one, and resolves to whether it
   * did. One that is written while another is on its way goes out after it.
   */
  async function replyToPost(written?: Reply, press: Press = {}): Promise<boolean> {
    if (underWay && !written) return false
    while (underWay) {
      if (isSame(written, underWay.reply)) return underWay.sending
      await underWay.sending.catch(() => {})
    }
    const pending = reply.pending()
    if (pending) expectInChat(pending, reply.replyingAt!)
    if (!written && !(pending && loggedIn.value)) return false
    const sending = (
      written ? sendWritten(written, press) : attempt(() => reply.pending(), reply.replyingAt!, SINCE_EVER)
    ).finally(() => (underWay = undefined))
    underWay = { reply: written ?? pending, sending }
    return sending
  }

  return { replyToPost, sent }
}
