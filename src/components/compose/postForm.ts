import type { Message } from '@/records/message'
import type { PostForm } from '@/store/helpers/draft'
import { twem } from '@/utils/emoji'
import type { DraftNames } from '@/utils/mergeEdits'
import { descriptionOf } from '@/utils/posts'

export const FORM_FIELDS: DraftNames<PostForm> = {
  item: 'item',
  description: 'text',
  availablenow: 'quantity',
  photos: 'photos',
  place: 'place',
  group: 'community',
}

// A rejected post goes back to the community that asked for changes.
const communityOf = ({ groups }: Message) =>
  (groups?.find(({ collection }) => collection === 'Rejected') ?? groups?.[0])?.groupid ?? null

/** What the wizard's form says when an old post is to go out again. */
export const formOfPost = (post: Message): PostForm => ({
  item: twem(post.item?.name ?? '').trim(),
  description: descriptionOf(post).trim() || null,
  availablenow: Math.max(1, post.availablenow ?? 1),
  photos: post.attachments ?? [],
  place: post.location?.name,
  group: communityOf(post),
})
