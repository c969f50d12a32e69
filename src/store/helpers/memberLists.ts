import type { MemberListQuery, MembershipKey } from '@/api/MembershipsAPI'
import type { Accounts } from '@/api/MergeAPI'
import type { Member } from '@/records/member'
import { change, drop, type Cache } from './cache'

/**
 * The moderators' lists of members. Each kind has a cache of its own: the same id is that of a membership in one, of a
 * ban in another, and of a person among related members and in the review.
 */
export type MemberLists = Record<MemberListQuery['collection'] | 'Banned', Cache<Member>>

export const BANNED = 5

export const listOf = (lists: MemberLists, { collection, filter }: MemberListQuery) =>
  lists[Number(filter) === BANNED ? 'Banned' : collection]

type Condition = (entry: Member) => unknown

/** For entries that are about a person. */
export const isOf =
  (userid: number): Condition =>
  (entry) =>
    entry.userid === userid

/** For those about their membership of a community, or their ban from it. */
export const isAt =
  ({ userid, groupid }: MembershipKey): Condition =>
  (entry) =>
    entry.userid === userid && entry.groupid === groupid

export const isPairOf =
  ({ user1, user2 }: Accounts): Condition =>
  ({ userid, relatedto }) =>
    relatedto && [user1, user2].includes(userid) && [user1, user2].includes(relatedto.userid)

export const allEntries = (lists: MemberLists) => Object.values(lists).flatMap((list) => Object.values(list))

export function dropEntries(lists: MemberLists, isGone: Condition) {
  for (const list of Object.values(lists)) {
    for (const entry of Object.values(list)) if (isGone(entry)) drop(list, entry.id)
  }
}

type Changes = (entry: Member) => Partial<Member>

export function changeEntries(lists: MemberLists, isMeant: Condition, changes: Changes) {
  for (const list of Object.values(lists)) {
    for (const entry of Object.values(list)) if (isMeant(entry)) change(list, entry.id, changes(entry))
  }
}

/** Changes a person in every list, also where they are the second account of a pair. */
export function changePerson(lists: MemberLists, userid: number, changes: Changes) {
  changeEntries(lists, isOf(userid), changes)
  changeEntries(
    lists,
    ({ relatedto }) => relatedto?.userid === userid,
    ({ relatedto }) => ({ relatedto: { ...relatedto!, ...changes(relatedto!) } }),
  )
}
