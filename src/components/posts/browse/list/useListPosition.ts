import { useEventListener, useTimeoutFn } from '@vueuse/core'
import type { Ref } from 'vue'
import type { MapMessage } from '@/records/message'
import { BAR_PX } from '@/composables/keepPlace'
import { useShown } from '@/composables/useShown'
import { useMessagesStore } from '@/store/messages'
import { saveInHistory } from './saveInHistory'

const SCROLL_PAUSE_MS = 150
/** With more uncached posts than this above the remembered one, this is not the list that the user left. */
const MAX_MISSING = 20

/** Keeps the first card that begins on screen in the history entry, so that Back returns to it. */
export function useListPosition(root: Readonly<Ref<HTMLElement | null>>) {
  const messages = useMessagesStore()
  const shown = useShown()
  let returnTo = Number(history.state?.msgid) || undefined
  const returnTop = Number(history.state?.cardTop) || BAR_PX
  let onScreen: number | undefined
  let previous: MapMessage[] = []

  function remember() {
    const scrolledIn = !!root.value && root.value.getBoundingClientRect().top < 0
    const cards = scrolledIn ? [...root.value.querySelectorAll('[id^="post-"]')] : []
    const card = cards.find((one) => one.getBoundingClientRect().top >= BAR_PX) ?? cards.at(-1)
    onScreen = card && Number(card.id.slice('post-'.length))
    saveInHistory({ msgid: onScreen, cardTop: card?.getBoundingClientRect().top })
  }

  const { start } = useTimeoutFn(remember, SCROLL_PAUSE_MS, { immediate: false })
  useEventListener('scroll', () => shown.value && start(), { passive: true })

  return {
    /** How many entries of a new list the user had above and at the top of the screen. */
    firstCount(entries: MapMessage[]) {
      const above = entries.slice(0, entries.findIndex(({ id }) => id === returnTo) + 1)
      const missing = above.filter(({ id }) => !messages.get(id)).length
      if (!above.length || missing > MAX_MISSING) returnTo = undefined
      const passed = previous.findIndex(({ id }) => id === onScreen) + 1
      previous = entries
      return returnTo ? above.length : passed
    },

    /** Puts the remembered post back in its place, once. */
    restore() {
      const card = document.getElementById(`post-${returnTo}`)
      if (card) scrollBy({ top: card.getBoundingClientRect().top - returnTop, behavior: 'instant' })
      returnTo = undefined
    },
  }
}
