import type { MessageChanges } from '@/api/MessageAPI'
import type { Location } from '@/records/location'
import type { Message, PostType } from '@/records/message'
import { twem, untwem } from '@/utils/emoji'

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

export function changesOf({ type, subject, item, location, textbody }: PostDraft): MessageChanges {
  const what = location ? { item: untwem(item ?? ''), location: location.name } : { subject: untwem(subject) }
  return { msgtype: type, ...what, textbody: untwem(textbody.trim()) }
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
