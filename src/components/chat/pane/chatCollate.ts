import type { ChatMessage } from '@/records/chat'
import { compareTimes } from '@/utils/compareTimes'
import { foldText } from '@/utils/foldText'
import { MAX_TEXT } from '../messages/text'

const MAX_PAUSE_MS = 10 * 60_000

const isPlainText = ({ type, message, refmsg, image, reviewrequired, reviewrejected }: ChatMessage) =>
  type === 'Default' && !!message && !refmsg && !image && !reviewrequired && !reviewrejected

const joinsNext = (message: ChatMessage, next?: ChatMessage) =>
  !!next &&
  !!message.sameasnext &&
  // That flag may be older than the next message, which a volunteer has let through since.
  next.userid === message.userid &&
  isPlainText(message) &&
  isPlainText(next) &&
  !(message.replyexpected && !message.replyreceived) &&
  compareTimes(next.date, message.date) < MAX_PAUSE_MS

/** The end of a folded text is hidden, and that of a run would be its newest message. */
const isFolded = (text: string) => foldText(text, MAX_TEXT) !== text

/** Joins each quick run of texts from one sender onto its last message. Takes and gives them oldest first. */
export function chatCollate(messages: ChatMessage[]): ChatMessage[] {
  const collated: ChatMessage[] = []
  let pending = ''
  messages.forEach((message, index) => {
    const next = messages[index + 1]
    const text = pending + message.message
    if (joinsNext(message, next) && !isFolded(`${text}\n${next!.message}`)) {
      pending = `${text}\n`
    } else {
      collated.push(pending ? { ...message, message: text } : message)
      pending = ''
    }
  })
  return collated
}
