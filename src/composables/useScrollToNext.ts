import { nextTick, watch } from 'vue'
import type { ListSource } from './usePagedList'

/** When a card in view leaves a `PagedList` with this noun, scrolls the next one to the top of the screen. */
export function useScrollToNext(list: ListSource<{ id: number }>, noun: string) {
  const cardOf = (record?: { id: number }) => record && document.getElementById(`${noun}-${record.id}`)

  watch(
    () => list.records,
    async (records, before) => {
      if (records.length !== before.length - 1) return
      const place = before.findIndex(({ id }, i) => id !== records[i]?.id)
      const gone = cardOf(before[place])?.getBoundingClientRect()
      if (!gone || gone.bottom <= 0 || gone.top >= innerHeight) return
      await nextTick()
      cardOf(records[place])?.scrollIntoView({ block: 'start' })
    },
  )
}
