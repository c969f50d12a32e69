import { useEventListener } from '@vueuse/core'
import { nextTick, watch } from 'vue'
import { hasPassed, holdPlace } from './keepPlace'
import type { ListSource } from './usePagedList'
import { useShown } from './useShown'

/** How far somebody may scroll after a press and still be at the same card. */
const TOLERANCE_PX = 40

/**
 * When the card that somebody is at leaves a `PagedList` with this noun, scrolls the next one to the top of the
 * screen. When another card leaves, the one that is being read stays where it is.
 */
export function useScrollToNext(list: ListSource<{ id: number }>, noun: string) {
  const cardOf = (record?: { id: number }) => document.getElementById(`${noun}-${record?.id}`)
  const shown = useShown()
  let pressed: { card: Element; top: number } | undefined

  useEventListener(
    'click',
    ({ target }) => {
      const card = (target as Element).closest(`[id^="${noun}-"]`)
      if (card) pressed = { card, top: card.getBoundingClientRect().top }
    },
    { capture: true },
  )

  function isAt(card: Element | null) {
    if (!card) return false
    const { top, bottom } = card.getBoundingClientRect()
    const hasStayed = card === pressed?.card && Math.abs(top - pressed.top) < TOLERANCE_PX
    return hasStayed || (top < 0 && bottom > innerHeight / 2)
  }

  watch(
    () => list.records,
    async (records, before) => {
      const remaining = new Set(records.map(({ id }) => id))
      const gone = before.filter(({ id }) => !remaining.has(id))
      if (!shown.value || !gone.length) return
      const left = gone.find((record) => isAt(cardOf(record)))
      if (!left) {
        const read = records.map(cardOf).find((card) => card && !hasPassed(card))
        if (read) holdPlace(read)
        return
      }
      const next = before.slice(before.indexOf(left)).find(({ id }) => remaining.has(id))
      await nextTick()
      const card = cardOf(next)
      card?.scrollIntoView({ block: 'start' })
      holdPlace(card)
    },
  )
}
