import { useEventListener } from '@vueuse/core'
import { nextTick, watch } from 'vue'
import { passFocusTo } from './focusStart'
import { BAR_PX, hasPassed, holdPlace, showStart } from './keepPlace'
import type { ListSource } from './usePagedList'
import { useShown } from './useShown'

/** How far somebody may scroll after a press and still be at the same card. */
const TOLERANCE_PX = 40

/**
 * When the card that somebody is at leaves a `PagedList` with this noun, the next one takes its place: after one's own
 * decision at the top of the screen. When another card leaves, the one that is being read stays where it is.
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

  /** Whether somebody has pressed something on the card, and has not scrolled on since. */
  const isInHand = (card: Element | null) =>
    !!card &&
    card === pressed?.card &&
    Math.abs(card.getBoundingClientRect().top - pressed.top) < TOLERANCE_PX

  watch(
    () => list.records,
    async (records, before) => {
      const remaining = new Set(records.map(({ id }) => id))
      const gone = before.filter(({ id }) => !remaining.has(id))
      if (!shown.value || !gone.length) return
      const inHand = before.find((record) => isInHand(cardOf(record)))
      const isRead = (card: Element | null) => card && !hasPassed(card)
      const read = inHand ?? before.find((record) => isRead(cardOf(record)))
      if (!read) return
      if (remaining.has(read.id)) return holdPlace(cardOf(read))
      // A card that somebody decides on is in use until that is done.
      const isOwnDecision = list.inUse?.has(read.id)
      const { top } = cardOf(read)!.getBoundingClientRect()
      const next = before.slice(before.indexOf(read)).find(({ id }) => remaining.has(id))
      await nextTick()
      const card = cardOf(next)
      if (!isOwnDecision && top >= BAR_PX) return holdPlace(card, top)
      showStart(card)
      const area = card ?? document.querySelector('main')
      if (area) passFocusTo(area)
    },
  )
}
