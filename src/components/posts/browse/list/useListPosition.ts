import { useEventListener, useTimeoutFn } from '@vueuse/core'
import type { Ref } from 'vue'
import type { MapMessage } from '@/records/message'
import { useShown } from '@/composables/useShown'
import { useMessagesStore } from '@/store/messages'
import { saveInHistory } from './saveInHistory'

const SCROLL_PAUSE_MS = 150
/** With more uncached posts than this above the remembered one, this is not the list that the user left. */
const MAX_MISSING = 20

/** Keeps the last card on screen in the history entry, so that Back returns to it. Cards have `data-post`. */
export function useListPosition(root: Readonly<Ref<HTMLElement | null>>) {
  const messages = useMessagesStore()
  const shown = useShown()
  let returnTo = Number(history.state?.msgid) || undefined
  let onScreen: number | undefined
  let previous: MapMessage[] = []

  function remember() {
    const cards = [...(root.value?.querySelectorAll<HTMLElement>('[data-post]') ?? [])]
    const scrolledIn = !!root.value && root.value.getBoundingClientRect().top < 0
    const card = cards.findLast((one) => scrolledIn && one.getBoundingClientRect().top < innerHeight)
    onScreen = card && Number(card.dataset.post)
    saveInHistory({ msgid: onScreen })
  }

  const { start } = useTimeoutFn(remember, SCROLL_PAUSE_MS, { immediate: false })
  useEventListener('scroll', () => shown.value && start(), { passive: true })

  return {
    /** How many entries of a new list must be loaded for the user to be where they were. */
    firstCount(entries: MapMessage[]) {
      const above = entries.slice(0, entries.findIndex(({ id }) => id === returnTo) + 1)
      const missing = above.filter(({ id }) => !messages.get(id)).length
      if (!above.length || missing > MAX_MISSING) returnTo = undefined
      const passed = previous.findIndex(({ id }) => id === onScreen) + 1
      previous = entries
      return returnTo ? above.length : passed
    },

    /** Scrolls to the remembered post, once. */
    restore() {
      document.getElementById(`post-${returnTo}`)?.scrollIntoView({ block: 'end' })
      returnTo = undefined
    },
  }
}
