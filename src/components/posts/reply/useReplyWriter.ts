import { useMe } from '@/composables/useMe'
import { useReplyStore } from '@/store/reply'
import { useUserStore } from '@/store/user'
import { ownsAddress } from '@/utils/emails'
import { sayNotSent } from './sayNotSent'

/** What is known of who has written a reply. */
export interface Writer {
  id?: number | null
  /** The address that a visitor has given. */
  email?: string | null
}

/** Whoever signs in on a device may be somebody else than who wrote there. */
export function useReplyWriter() {
  const reply = useReplyStore()
  const users = useUserStore()
  const { me, myid, fetchMe } = useMe()

  async function isMe({ id, email }: Writer) {
    if (id) return id === myid.value
    if (!email) return true
    const isOwn = () => !!me.value && ownsAddress(me.value, email)
    // A sign-in may not bring all of one's addresses.
    if (!isOwn()) await fetchMe(['me'], true)
    return isOwn() || !(await users.emailIsInUse({ email }))
  }

  /**
   * Makes whoever is signed in the writer of the reply to a post, and resolves to true. If somebody else has written it, it
   * is kept for its box, and they are told.
   */
  async function claimReply(id: number, writer: Writer) {
    if (await isMe(writer)) {
      writer.id = myid.value
      reply.setWriter(myid.value)
      return true
    }
    reply.keep(id)
    const { email } = writer
    sayNotSent(`${email ? `You wrote it as ${email}, but` : 'You'} have logged in as somebody else.`)
    return false
  }

  return { claimReply }
}
