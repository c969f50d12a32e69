import { reactive, ref, watch } from 'vue'
import { useMiscValue } from '@/composables/useMiscValue'
import type { MapMessage } from '@/records/message'
import type { PostType } from '@/records/post'
import { saveInHistory } from './saveInHistory'

export interface PostFilters {
  groupid: number | null
  type: PostType | 'All'
  /** The search in force; empty without one. */
  search: string
}

/** The filters above a list of posts. The type is remembered on the device, and Back returns to the search. */
export function usePostFilters(initialSearch: () => string | undefined): PostFilters {
  const search = ref('')
  watch(initialSearch, (term) => (search.value = history.state?.search ?? term?.trim() ?? ''), {
    immediate: true,
  })
  watch(search, (term) => saveInHistory({ search: term }))
  return reactive({ groupid: null, type: useMiscValue('postType', 'All'), search })
}

export function matchesFilters({ groupid, type }: PostFilters) {
  return (post: MapMessage) =>
    (type === 'All' || post.type === type) && (!groupid || post.groupid === groupid)
}

export const searchQuery = ({ groupid, type, search }: PostFilters) =>
  ({ subaction: 'searchmess', collection: 'Approved', messagetype: type, search, groupid }) as const
