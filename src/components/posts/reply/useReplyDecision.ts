import { isRefusal } from '@/api/errors'
import { useDecision } from '@/composables/useDecision'
import type { Message } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { logFailure } from '@/utils/logFailure'

/** Lets a reply go out only if its writer knows what has become of the post. */
export function useReplyDecision(post: () => Message) {
  const messages = useMessagesStore()
  const factsOf = ({ id, outcomes }: Message) => ({
    id,
    state: outcomes?.map(({ outcome }) => `has been marked as ${outcome.toUpperCase()}`),
  })

  async function read() {
    const { id } = post()
    try {
      await messages.fetchWhole(id)
    } catch (error) {
      // The copy of a post that is gone stays, and with it the reply's text.
      if (isRefusal(error)) return undefined
      // Without a connection the reply itself fails, and is kept to be sent later.
      logFailure('Post not read again')(error)
    }
    return factsOf(messages.get(id) ?? post())
  }

  return useDecision({ noun: 'post', names: {}, shown: () => factsOf(post()), read })
}
