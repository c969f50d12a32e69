import { onScopeDispose, ref, watch, type Ref } from 'vue'

const openLevels = new Set<Ref<number>>()

/** Numbers the open dialogs so that the one opened last lies on top, wherever it stands in the document. */
export function useStackLevel(visible: Ref<boolean>) {
  const level = ref(0)

  watch(
    visible,
    (isOpen) => {
      openLevels.delete(level)
      if (!isOpen) return
      level.value = Math.max(0, ...[...openLevels].map(({ value }) => value)) + 1
      openLevels.add(level)
    },
    { immediate: true },
  )
  onScopeDispose(() => openLevels.delete(level))

  return level
}
