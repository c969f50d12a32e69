import type { Location } from '@/records/location'
import type { Attachment, Message } from '@/records/message'
import type { PostType } from '@/records/post'
import type { PostEdit } from '@/store/helpers/changedPost'
import { twem, untwem } from '@/utils/emoji'
import type { DraftNames } from '@/utils/mergeEdits'

/** The draft of somebody's changes to a post. */
export interface PostDraft {
  type: PostType
  subject: string
  /** Posts that were written in the app have their item and place apart from the subject. */
  item?: string
  location?: Location
  textbody: string
  photos: Attachment[]
  /** How many are still available. */
  left: number
}

export const POST_FIELDS = {
  type: 'type',
  subject: 'subject',
  item: 'item',
  location: 'place',
  textbody: 'text',
  photos: 'photos',
  left: 'quantity',
} as const satisfies DraftNames<PostDraft>

const leftOf = ({ availablenow }: Message) => availablenow ?? 1

export const draftOf = (post: Message): PostDraft => ({
  type: post.type,
  subject: twem(post.subject),
  textbody: twem(post.textbody ?? ''),
  photos: post.attachments ?? [],
  left: leftOf(post),
  ...(post.item && post.location && { item: twem(post.item.name), location: post.location }),
})

/** What to send for a person's changes to a post. */
export function editOf(
  current: Message,
  { changes, merged }: { changes: Partial<PostDraft>; merged: PostDraft },
) {
  const { type, item, location, subject, textbody, photos, left, ...sameOnServer } = changes
  const edit: PostEdit = sameOnServer
  // The server makes the subject of a post from its type, its item and its place, so they go together.
  if (merged.location && ('type' in changes || 'item' in changes || 'location' in changes)) {
    Object.assign(edit, {
      type: merged.type,
      item: { name: untwem(merged.item ?? '') },
      location: merged.location,
    })
  } else if (type) edit.type = type
  if (subject !== undefined) edit.subject = untwem(subject)
  if (textbody !== undefined) edit.textbody = untwem(textbody.trim())
  if (photos) edit.attachments = photos
  if (left !== undefined) {
    const givenAway = Math.max(0, (current.availableinitially || 1) - leftOf(current))
    Object.assign(edit, { availablenow: left, availableinitially: left + givenAway })
  }
  return edit
}

/** A post can't be saved without its item or, where it has none, its subject. */
export const isComplete = ({ subject, item, location }: PostDraft) => !!(location ? item : subject)?.trim()
