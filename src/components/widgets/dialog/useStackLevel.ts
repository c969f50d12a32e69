import { computed, onScopeDispose, ref, shallowReactive, watch, type Ref } from 'vue'

const openLevels = new Set<Ref<number>>()

/** The dialogs that have opened and taken the focus. Nobody can use or read the page behind them. */
const covering = shallowReactive(new Set<Ref<number>>())
export const isPageCovered = computed(() => covering.size > 0)

/** Numbers the open dialogs so that the one opened last lies on top, wherever it stands in the document. */
export function useStackLevel(visible: Ref<boolean>) {
  const level = ref(0)

  watch(
    visible,
    (isOpen) => {
      openLevels.delete(level)
      covering.delete(level)
      if (!isOpen) return
      level.value = Math.max(0, ...[...openLevels].map(({ value }) => value)) + 1
      openLevels.add(level)
    },
    { immediate: true },
  )
  onScopeDispose(() => {
    openLevels.delete(level)
    covering.delete(level)
  })

  const coverPage = () => visible.value && covering.add(level)
  return { level, coverPage }
}
