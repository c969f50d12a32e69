import { computed, reactive, toRefs } from 'vue'
import type { MemberListQuery } from '@/api/MembershipsAPI'
import { usePagedList } from '@/composables/usePagedList'
import type { Member } from '@/records/member'
import { useMembersStore } from '@/store/members'
import { uniqueBy } from '@/utils/uniqueBy'

type Filters = Omit<MemberListQuery, 'context' | 'limit' | 'summary'>

/** A moderator's list of members, fetched a page at a time. */
export function useMembersPage(filters: () => Filters, belongs?: (member: Member) => boolean) {
  const members = useMembersStore()

  const list = usePagedList<Member, Filters>({
    query: filters,
    get: members.get,
    belongs,
    fetch: (query) => members.fetchMembers({ ...query, summary: false }),
  })

  // People have an entry for each of their communities. The next one shows when the first has left.
  const records = computed(() =>
    // One person can be part of several pairs.
    filters().collection === 'Related' ? list.records : uniqueBy(list.records, 'userid'),
  )

  return reactive({ ...toRefs(list), records })
}
