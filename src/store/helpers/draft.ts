import type { MessageChanges } from '@/api/MessageAPI'
import type { Attachment } from '@/records/message'
import type { PostType } from '@/records/post'
import { untwem } from '@/utils/emoji'
import { isSame } from '@/utils/mergeEdits'
import type { Attempt } from './posting'

/** A post that is being written. Its photos are beside it in the store. */
export interface Draft {
  /** The id of the old post for a repost. A new post has a negative id. */
  id: number
  type: PostType
  item: string | null
  description: string | null
  availablenow?: number
  /** The owner of a repost; nobody else may submit it. */
  savedBy?: number
  /** What the form of a repost said at first. */
  original?: PostForm
  /** An earlier try to post it. */
  attempt?: Attempt
  changed?: number
}

/** All that the wizard's form says about one post. */
export interface PostForm {
  item: string | null
  description: string | null
  availablenow: number
  photos: Attachment[]
  /** Its postcode. */
  place?: string
  /** The community's id. */
  group: number | null
}

/** What is written about each post. The place and the community are the same for all that go out together. */
export const WRITTEN = ['item', 'description', 'availablenow'] as const

export const newDraft = (id: number, type: PostType): Draft => ({ id, type, item: null, description: null })

export const isRepost = ({ id }: Draft) => id > 0

/** Whether two forms differ in these fields; unless some are named, in what they say about the post itself. */
export const differs = (
  one: PostForm,
  other: PostForm,
  fields: readonly (keyof PostForm)[] = [...WRITTEN, 'photos'],
) => fields.some((field) => !isSame(one[field], other[field]))

/** Whether one of these was changed since a repost was begun. In a new post, all of them are new. */
export const isChanged = ({ original }: Draft, form: PostForm, ...fields: (keyof PostForm)[]) =>
  !original || differs(original, form, fields)

/** What goes to the server. What volunteers have put right in an old post stays, so only changes go. */
export function fieldsOf(draft: Draft, form: PostForm): MessageChanges {
  const { item, description, availablenow, photos, place, group } = form
  // The server makes a post's subject from these three.
  const subject = { msgtype: draft.type, item: untwem(item?.trim() ?? ''), location: place }
  return {
    ...(isChanged(draft, form, 'item', 'place') && subject),
    ...(isChanged(draft, form, 'description') && { textbody: untwem(description?.trim() ?? '') }),
    ...(isChanged(draft, form, 'photos') && { attachments: photos.map(({ id }) => id) }),
    groupid: group ?? undefined,
    availablenow,
    availableinitially: availablenow,
  }
}
