import { computed } from 'vue'
import { useComposeStore } from '@/store/compose'
import type { WizardType } from '../wizards'

/** The drafts that one wizard shows. */
export function useDrafts(type: WizardType) {
  const compose = useComposeStore()

  /** Without drafts, it holds the id under which the empty form will be stored. */
  const ids = computed<number[]>((before) => {
    const stored = compose.getDrafts(type).map(({ id }) => id)
    const now = stored.length ? stored : [compose.nextId]
    // The same list, so that typing in one form doesn't redraw the page.
    return before?.join() === now.join() ? before : now
  })

  return {
    ids,
    notblank: computed(() => compose.hasContent(ids.value[0]!)),
    messageValid: computed(() => ids.value.every((id) => compose.isComplete(id))),
    addItem: () => compose.setItem({ id: compose.nextId, type, item: null, availablenow: 1 }),
    deleteItem: () => compose.clearMessage({ id: ids.value.at(-1)! }),
  }
}
