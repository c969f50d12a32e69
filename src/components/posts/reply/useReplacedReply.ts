import type { SendAttempt } from '@/records/chat'
import { useMessagesStore } from '@/store/messages'
import { useReplyStore } from '@/store/reply'
import { twem } from '@/utils/emoji'
import { logFailure } from '@/utils/logFailure'
import { sayNotSent } from './sayNotSent'
import { usePosterChat } from './usePosterChat'

/** Tells people that a reply has to be sent again because they have sent one to another post: only one can wait. */
export function useReplacedReply() {
  const messages = useMessagesStore()
  const reply = useReplyStore()
  const { hasArrived } = usePosterChat()

  async function tell(id: number, lastTry?: SendAttempt) {
    try {
      if (!messages.get(id)) await messages.fetch({ id })
      if (lastTry && (await hasArrived(id, lastTry))) return reply.noteSent(id)
    } catch (error) {
      logFailure('Reply not looked for')(error)
    }
    const subject = twem(messages.get(id)?.subject ?? 'another post')
    sayNotSent(`Your reply to "${subject}" has to be sent again.`, `/message/${id}`)
  }

  /**
   * To be called before a reply to the post `next` is stored. A visitor is told at once. A member's earlier reply may be on
   * its way from another tab, so the returned step, for when the next one is done, tells them only if it hasn't gone out.
   */
  function noteReplaced(next: number) {
    const { replyMsgId: id, replyWriter, unconfirmed } = reply
    if (!id || id === next) return () => {}
    if (!replyWriter && reply.pending()) void tell(id)
    return () => {
      if (reply.unsent[id]?.trim()) void tell(id, unconfirmed)
    }
  }

  return { noteReplaced }
}
