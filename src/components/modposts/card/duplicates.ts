import type { MyGroup } from '@/records/group'
import type { PostingHistory } from '@/records/member'
import type { Message } from '@/records/message'
import { SUBJECT_REGEX } from '@/utils/constants'
import { posterOf } from '@/utils/posts'
import { twem } from '@/utils/emoji'

/** For communities that have not chosen a number of days. */
export const USUAL_DAYS = 31

/** The type and the item of a subject: the same thing posted for another place is the same post. */
export function canonSubj(subject?: string | null): string {
  const plain = (subject ?? '')
    .toLocaleLowerCase()
    .replace(/^\[.*?\]/, '')
    .replace(/\s+/g, ' ')
    .trim()
  const [, type, item] = plain.match(SUBJECT_REGEX) ?? []
  return item ? `${type}: ${item.trim()}` : plain
}

/** How many days back a post counts as posted before; nothing where no community checks that. */
export function duplicateAge(
  { groups, type }: Message,
  myGroup: (groupid: number) => MyGroup | undefined,
): number | undefined {
  const kind = type.toLowerCase() as 'offer' | 'wanted'
  const ages = (groups ?? []).flatMap(({ groupid }) => {
    const group = myGroup(groupid)
    const rule = group?.settings?.duplicates
    if (!group || (rule && !rule.check)) return []
    return [rule ? Number(rule[kind]) : USUAL_DAYS]
  })
  return ages.length ? Math.min(USUAL_DAYS, ...ages) || undefined : undefined
}

/** What the poster has posted before: on the same communities, and on others. */
export function earlierPosts(message: Message, age?: number) {
  const subject = canonSubj(message.subject)
  const found = (posterOf(message)?.messagehistory ?? []).filter(
    (post) => age && post.id !== message.id && post.daysago <= age && canonSubj(post.subject) === subject,
  )
  const isOnSame = ({ groupid }: PostingHistory) =>
    !!message.groups?.some((entry) => entry.groupid === groupid)
  return {
    duplicates: once(found.filter(isOnSame)),
    crossposts: once(found.filter((post) => !isOnSame(post))),
  }
}

/** A post that went to several communities at once has an entry for each. */
const once = (posts: PostingHistory[]) =>
  posts.filter(
    (post, i) => posts.findIndex(({ id, arrival }) => id === post.id && arrival === post.arrival) === i,
  )

/** A subject without the tag of its group. */
export const withoutTag = (subject: string) => twem(subject).replace(/^([^[]*)\[.*\]/s, '$1')
