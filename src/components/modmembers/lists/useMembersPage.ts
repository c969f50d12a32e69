import { computed, reactive, toRefs } from 'vue'
import type { MemberListQuery } from '@/api/MembershipsAPI'
import { useGroups } from '@/composables/useGroups'
import { usePagedList } from '@/composables/usePagedList'
import { useShown } from '@/composables/useShown'
import type { Member } from '@/records/member'
import { useMembersStore } from '@/store/members'
import { nameOf } from '@/utils/members'
import { showToast } from '@/utils/toasts'
import { uniqueBy } from '@/utils/uniqueBy'

type Filters = Omit<MemberListQuery, 'context' | 'limit' | 'summary'>

const MAX_SEARCHED = 1000

/** A moderator's list of members, fetched a page at a time. */
export function useMembersPage(filters: () => Filters, belongs?: (member: Member) => boolean) {
  const members = useMembersStore()
  const { groupName } = useGroups()
  const shown = useShown()

  const wantedId = () => Number(filters().search)
  const isWanted = ({ userid }: Member) => userid === wantedId()

  /** Searching for an id also finds addresses that contain it, so the first page must reach to the person. */
  async function fetchPage(query: MemberListQuery) {
    const page = await members.fetchMembers(query)
    while (wantedId() && !query.context && page.context && !page.records.some(isWanted)) {
      if (page.records.length >= MAX_SEARCHED) break
      const next = await members.fetchMembers({ ...query, context: page.context })
      page.records.push(...next.records)
      page.context = next.context
    }
    return page
  }

  const list = usePagedList<Member, Filters>({
    limit: () => (wantedId() ? 100 : 20),
    query: filters,
    get: (id) => members.get(filters(), id),
    belongs,
    fetch: (query) => fetchPage({ ...query, summary: false }),
  })

  const records = computed(() => {
    // One person can be part of several pairs.
    if (filters().collection === 'Related') return list.records
    const wantedFirst = [...list.records].sort((a, b) => Number(isWanted(b)) - Number(isWanted(a)))
    // People have an entry for each of their communities. The next one shows when the first has left.
    return uniqueBy(wantedFirst, 'userid')
  })

  // The next card looks like the one that has left, with the same buttons.
  members.$onAction(({ name, args, after }) => {
    if (name !== 'end' || !shown.value) return
    after(() => {
      const next = records.value.find(({ userid }) => userid === args[0].userid)
      if (!next?.groupid) return
      const text = `This member is still on ${groupName(next.groupid)}.`
      showToast({ title: nameOf(next), text, variant: 'info', isNews: true })
    })
  })

  return reactive({ ...toRefs(list), records })
}
