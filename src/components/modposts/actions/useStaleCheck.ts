import { useMe } from '@/composables/useMe'
import type { Message } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { entryOf } from '@/utils/posts'
import { showToast } from '@/utils/toasts'
import { awaitsReview } from '../edits/edits'

// They don't say who did it: after a lost answer it may have been the moderator's own press.
const MOVES: Record<string, string> = {
  Approved: 'This post has been approved meanwhile.',
  Rejected: 'This post has been rejected meanwhile.',
  Pending: 'This post has gone back to Pending meanwhile.',
}

/** What has happened to a post on a community since a moderator saw it, if that bears on their decision. */
export function describeChange(seen: Message, current: Message, groupid?: number, myid?: number | null) {
  const before = entryOf(seen, groupid)
  const now = current.groups?.find((entry) => entry.groupid === before?.groupid)
  if (now?.collection !== before?.collection) {
    return MOVES[now?.collection ?? ''] ?? 'This post has been taken off the community meanwhile.'
  }
  const holder = current.heldby
  if (holder && holder.id !== myid && holder.id !== seen.heldby?.id) {
    return `${holder.displayname} has held this post meanwhile.`
  }
  if (current.outcomes?.length && !seen.outcomes?.length) {
    return `This post has been marked as ${current.outcomes[0]!.outcome.toUpperCase()} meanwhile.`
  }
  if (current.subject !== seen.subject || (current.textbody ?? '') !== (seen.textbody ?? '')) {
    return 'This post has been edited meanwhile. Please read it again.'
  }
  if (awaitsReview(seen) && !awaitsReview(current)) {
    return 'This edit has been reviewed meanwhile.'
  }
}

/**
 * For steps that the server takes whatever state a post is in, such as deleting it. Reads the post again; if it
 * has changed, the card shows it as it now is, the moderator is told, and the check resolves to false.
 */
export function useStaleCheck() {
  const messages = useMessagesStore()
  const { myid } = useMe()

  return async function isUnchanged(message: Message, groupid?: number) {
    const seen = { ...message }
    await messages.reread(seen.id)
    const change = describeChange(seen, messages.get(seen.id) ?? { ...seen, groups: [] }, groupid, myid.value)
    if (change) showToast({ title: 'That was not done', text: change, variant: 'danger' })
    return !change
  }
}
