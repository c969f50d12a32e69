import type { MemberListQuery } from '@/api/MembershipsAPI'
import { usePagedList, type ListSource } from '@/composables/usePagedList'
import type { Member } from '@/records/member'
import { useMembersStore } from '@/store/members'

type Filters = Omit<MemberListQuery, 'context' | 'limit' | 'summary'>

/** Leaves out the entries of people who are listed already, such as by their membership of another community. */
function withoutRepeats(entries: Member[], listed: Member[]) {
  const known = new Set(listed.map(({ userid }) => userid))
  return entries.filter(({ userid }) => !known.has(userid) && known.add(userid))
}

/** A moderator's list of members, fetched a page at a time. */
export function useMembersPage(filters: () => Filters, belongs?: (member: Member) => boolean) {
  const members = useMembersStore()

  const list: ListSource<Member> & { restart(): void } = usePagedList<Member, Filters>({
    query: filters,
    get: members.get,
    belongs,
    async fetch(query) {
      const page = await members.fetchMembers({ ...query, summary: false })
      // One person can be part of several pairs.
      if (query.collection === 'Related') return page
      return { ...page, records: withoutRepeats(page.records, list.records) }
    },
  })

  return list
}
