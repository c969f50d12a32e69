import type { Location } from '@/records/location'
import type { Attachment, Message } from '@/records/message'
import type { PostType } from '@/records/post'
import type { PostEdit } from '@/store/changedPost'
import { twem, untwem } from '@/utils/emoji'
import { uniqueBy } from '@/utils/uniqueBy'

/** The draft of somebody's changes to a post. */
export interface PostDraft {
  type: PostType
  subject: string
  /** Posts that were written in the app have their item and place apart from the subject. */
  item?: string
  location?: Location
  textbody: string
}

export const draftOf = ({ type, subject, item, location, textbody }: Message): PostDraft => ({
  type,
  subject: twem(subject),
  textbody: twem(textbody ?? ''),
  ...(item && location && { item: twem(item.name), location }),
})

export function changesOf({ type, subject, item, location, textbody }: PostDraft): PostEdit {
  const what = location ? { item: { name: untwem(item ?? '') }, location } : { subject: untwem(subject) }
  return { type, ...what, textbody: untwem(textbody.trim()) }
}

/** A post can't be saved without its item or, where it has none, its subject. */
export const isComplete = ({ subject, item, location }: PostDraft) => !!(location ? item : subject)?.trim()

const PARTS = { type: 'type', subject: 'subject', item: 'item', location: 'place', textbody: 'text' } as const
type Part = keyof typeof PARTS

const valueOf = (draft: PostDraft, part: Part) =>
  part === 'location' ? draft.location?.name : draft[part]?.trim()

/** Merges two people's changes since `before`, and names the fields that conflict. */
export function mergeDrafts(before: PostDraft, mine: PostDraft, theirs: PostDraft) {
  const merged = { ...theirs }
  const clashes: string[] = []
  for (const part of Object.keys(PARTS) as Part[]) {
    const [old, own, other] = [before, mine, theirs].map((draft) => valueOf(draft, part))
    if (own === old) continue
    if (other !== old && other !== own) clashes.push(PARTS[part])
    Object.assign(merged, { [part]: mine[part] })
  }
  return { merged, clashes }
}

/** Takes over into `before` what an earlier try has saved although its answer was lost: nobody else has changed it. */
export function noteSaved(before: PostDraft, tried: PostDraft, current: PostDraft) {
  for (const part of Object.keys(PARTS) as Part[])
    if (valueOf(current, part) === valueOf(tried, part)) Object.assign(before, { [part]: tried[part] })
}

/** The photos of a post after somebody has added and removed some, also when others have done so meanwhile. */
export function mergePhotos(before: Attachment[], mine: Attachment[], theirs?: Attachment[] | null) {
  const idsOf = (photos: Attachment[]) => new Set(photos.map(({ id }) => id))
  const [old, own] = [idsOf(before), idsOf(mine)]
  const kept = theirs?.filter(({ id }) => own.has(id) || !old.has(id)) ?? []
  const added = mine.filter(({ id }) => !old.has(id))
  return uniqueBy([...kept, ...added], 'id')
}
