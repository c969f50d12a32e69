import type { MapMessage, Message } from '@/records/message'
import { isLive, posterIdOf } from '@/utils/posts'

/** A map's entry with its post. */
export interface ListedPost {
  entry: MapMessage
  post: Message
}

const SUCCESS_SHOWN_DAYS = 7
const POSTS_BETWEEN_SUCCESSES = 4

/**
 * The posts worth a card. An item that is posted on several communities shows once. Items that have gone show
 * now and then as an encouragement, but never among search results.
 */
export function selectPosts(candidates: ListedPost[], options: { searching: boolean; myid?: number }) {
  const firstGroups = new Map<string, number | undefined>()
  const selected: MapMessage[] = []

  const showsSuccess = (post: Message) =>
    (!!options.myid && posterIdOf(post) === options.myid) ||
    ((post.daysago ?? 0) <= SUCCESS_SHOWN_DAYS &&
      !selected.slice(-POSTS_BETWEEN_SUCCESSES).some(({ successful }) => successful))

  for (const { entry, post } of candidates) {
    const key = `${posterIdOf(post)}|${post.subject}`
    const groupid = post.groups?.[0]?.groupid
    const repeats = firstGroups.has(key) && (options.searching || firstGroups.get(key) !== groupid)
    const wanted = options.searching ? !post.outcomes?.length : !entry.successful || showsSuccess(post)
    if (!isLive(post) || repeats || !wanted) continue
    selected.push(entry)
    firstGroups.set(key, groupid)
  }
  return selected
}
