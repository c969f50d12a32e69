import { promiseTimeout } from '@vueuse/core'
import { useApi } from '@/api'
import type { Message } from '@/records/message'
import { describeChange } from '@/utils/describeChange'
import { twem } from '@/utils/emoji'
import { showToast } from '@/utils/toasts'
import { EVENTS, exclusionOf, factsOf, POST_NAMES } from './postFacts'

// On a slow phone the request would hold up the change to the next card.
const CHECK_AFTER_MS = 1000

/**
 * For a post that was approved from a copy of a few seconds ago. Reads it again, and says if what went out is not what
 * the moderator has seen.
 */
export function useApprovalCheck() {
  const api = useApi()
  return async function check(seen: Message, groupid: number) {
    await promiseTimeout(CHECK_AFTER_MS)
    const now = await api.message.fetch({ id: seen.id, messagehistory: true })
    const [before, after] = [seen, now].map((post) => {
      const { state, ...facts } = factsOf(post, groupid)
      return { ...facts, state: [...state, ...exclusionOf(post, groupid)] }
    })
    before!.state.push(EVENTS.Approved!)
    const change = describeChange('post', POST_NAMES, before!, after)
    if (!change) return
    showToast({
      title: 'You have approved a post that has changed',
      text: `"${twem(seen.subject)}": ${change}`,
      variant: 'danger',
      link: `/tendrix/message/${seen.id}`,
    })
  }
}
