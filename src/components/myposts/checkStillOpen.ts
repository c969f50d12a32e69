import { useMessagesStore } from '@/store/messages'
import { isOpen, outcomeMeanwhile } from './postState'

/** Stops what is meant for an open post if it has had an outcome on another device. */
export async function checkStillOpen(id: number) {
  const messages = useMessagesStore()
  await messages.fetch({ id })
  const post = messages.get(id)
  if (post && !isOpen(post)) throw outcomeMeanwhile(post)
}
