import { ExplainedError } from '@/api/errors'
import { draftOf, POST_FIELDS } from '@/components/compose/edit/postDraft'
import type { Message } from '@/records/message'
import { useAuthStore } from '@/store/auth'
import { describeChange } from '@/utils/describeChange'
import { itemAndPlace, posterOf } from '@/utils/posts'
import { awaitsReview } from '../edits/edits'

// They don't say who did it: after a lost answer it may have been the moderator's own press.
export const EVENTS: Record<string, string> = {
  Approved: 'has been approved',
  Rejected: 'has been rejected',
  Pending: 'has gone back to Pending',
}

const { left: _, ...names } = POST_FIELDS

/** The fields that bear on a decision about a post. */
export const POST_NAMES = names

/** A subject without the type, which is a field of its own. */
export function withoutType(subject: string) {
  const { item, place } = itemAndPlace(subject)
  return `${item} ${place}`
}

/** What bears on a decision about a post on one of its communities. */
export function factsOf(post: Message, groupid?: number) {
  const { location, subject, ...content } = draftOf(post)
  const entry = post.groups?.find((one) => one.groupid === groupid)
  const outcome = post.outcomes?.[0]?.outcome
  const state = [EVENTS[entry?.collection ?? ''] ?? 'has been taken off the community']
  if (outcome) state.push(`has been marked as ${outcome.toUpperCase()}`)
  if (!awaitsReview(post)) state.push('has had its edit reviewed')
  return {
    id: post.id,
    ...content,
    location,
    // Where there is a place, the subject repeats the other fields.
    subject: location ? '' : withoutType(subject),
    heldby: post.heldby,
    state,
  }
}

/** Says what has become of a post on a community since it was read. */
export const describeEvent = (seen: Message, now?: Message, groupid?: number) =>
  describeChange('post', {}, factsOf(seen, groupid), now && factsOf(now, groupid), useAuthStore().user?.id)

/**
 * For an edit of a post that a colleague may deal with meanwhile. The function that it returns gets the post as it is
 * now, and throws once for each thing that has become of it.
 */
export function createEventCheck(post: Message, groupid?: number) {
  let seen = { ...post }
  return (now?: Message) => {
    const event = describeEvent(seen, now, groupid)
    if (now) seen = now
    if (event) throw new ExplainedError(event)
  }
}

/** Says what speaks against a poster's posts on a community. */
export function exclusionOf(post: Message, groupid: number) {
  const memberof = posterOf(post)?.memberof
  const membership = memberof?.find(({ id }) => id === groupid)
  if (memberof && !membership) return ['is from somebody who has left the community']
  const isBarred = membership?.ourpostingstatus === 'PROHIBITED'
  return isBarred ? ["is from somebody who has been set to “Can't Post”"] : []
}
