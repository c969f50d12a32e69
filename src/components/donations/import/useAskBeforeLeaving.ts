import { useEventListener } from '@vueuse/core'
import { onScopeDispose } from 'vue'
import { useRouter } from 'vue-router'
import { useConfirm, type Question } from '@/composables/useConfirm'

/** Asks before a link, Back or the closing of the tab ends what is running on a page. */
export function useAskBeforeLeaving(isRunning: () => boolean, question: Question) {
  const { confirm } = useConfirm()

  // Unlike a guard of the page this comes after the one with which Back closes a dialog.
  const removeGuard = useRouter().beforeEach((to, from) => {
    const leaves = to.path !== from.path && to.path !== '/maintenance'
    return !isRunning() || !leaves || confirm(question)
  })
  onScopeDispose(removeGuard)

  useEventListener(
    () => (isRunning() ? window : undefined),
    'beforeunload',
    (event) => event.preventDefault(),
  )
}
