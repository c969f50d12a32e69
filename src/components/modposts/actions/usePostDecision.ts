import { inject, provide, type InjectionKey } from 'vue'
import { draftOf, POST_FIELDS } from '@/components/compose/edit/postDraft'
import { useDecision } from '@/composables/useDecision'
import type { Message } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { describeChange } from '@/utils/describeChange'
import { awaitsReview } from '../edits/edits'

// They don't say who did it: after a lost answer it may have been the moderator's own press.
const EVENTS: Record<string, string> = {
  Approved: 'has been approved',
  Rejected: 'has been rejected',
  Pending: 'has gone back to Pending',
}

const { left: _, ...names } = POST_FIELDS

/** What bears on a decision about a post on one of its communities. */
function factsOf(post: Message, groupid?: number) {
  const { location, subject, ...content } = draftOf(post)
  const entry = post.groups?.find((one) => one.groupid === groupid)
  const outcome = post.outcomes?.[0]?.outcome
  const state = [EVENTS[entry?.collection ?? ''] ?? 'has been taken off the community']
  if (outcome) state.push(`has been marked as ${outcome.toUpperCase()}`)
  if (!awaitsReview(post)) state.push('has had its edit reviewed')
  // Where there is a place, the subject only repeats what the other fields say.
  return { id: post.id, ...content, location, subject: location ? '' : subject, heldby: post.heldby, state }
}

/** Says what has become of a post on a community since it was read. */
export const describeEvent = (seen: Message, now?: Message, groupid?: number) =>
  describeChange('post', {}, factsOf(seen, groupid), now && factsOf(now, groupid))

/** Checks decisions about a post on a community. */
export function usePostDecision(post: () => Message, groupid: () => number | undefined) {
  const messages = useMessagesStore()
  return useDecision({
    noun: 'post',
    names,
    shown: () => factsOf(post(), groupid()),
    async read(quick) {
      const [{ id }, about] = [post(), groupid()]
      await messages[quick ? 'keepFresh' : 'reread'](id)
      const current = messages.get(id)
      return current && factsOf(current, about)
    },
  })
}

export type PostDecision = ReturnType<typeof usePostDecision>

const DECISION: InjectionKey<PostDecision> = Symbol('decision')

/** The same for a card, whose buttons find it with `useCardDecision`. */
export function provideDecision(...about: Parameters<typeof usePostDecision>) {
  const decision = usePostDecision(...about)
  provide(DECISION, decision)
  return decision
}

export const useCardDecision = () => inject(DECISION)!
