import { computed, reactive, shallowRef, watch, type WatchSource } from 'vue'
import type { ListSource } from './usePagedList'

interface Options {
  /** The list goes back to its first page when this changes. */
  resetOn?: WatchSource
  limit?: number
  /** How many records each page after the first adds. A page is drawn in one frame. */
  step?: number
}

/** Lets `PagedList` show records that are already in memory, a page at a time. */
export function usePagedArray<Entry>(
  all: () => Entry[],
  { resetOn, limit = 20, step = limit }: Options = {},
): ListSource<Entry> {
  const entries = computed(all)
  const shown = shallowRef(limit)
  if (resetOn) watch(resetOn, () => (shown.value = limit))

  return reactive({
    records: computed(() => entries.value.slice(0, shown.value)),
    ended: computed(() => shown.value >= entries.value.length),
    version: shown,
    loadMore: () => (shown.value += step),
  })
}
