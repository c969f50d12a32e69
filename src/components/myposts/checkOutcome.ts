import type { Message } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { isOpen, outcomeMeanwhile } from './postState'

/** Stops what is no longer possible, or no longer meant, since the post has had an outcome on another device. */
export async function checkOutcome(id: number, isTooLate = (post: Message) => !isOpen(post)) {
  const messages = useMessagesStore()
  await messages.fetch({ id })
  const post = messages.get(id)
  if (post && isTooLate(post)) throw outcomeMeanwhile(post)
}
