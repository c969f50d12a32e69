import { useEventListener } from '@vueuse/core'
import { onScopeDispose } from 'vue'
import { useRouter } from 'vue-router'
import { useConfirm, type Question } from './useConfirm'
import { askBrowser } from './useReload'
import { useShown } from './useShown'

const questions = new Set<() => Promise<boolean>>()

/** Asks about what leaving the page would end. Resolves to whether to leave. */
export async function mayLeave() {
  for (const ask of questions) if (!(await ask())) return false
  return true
}

/** Asks before a link, Back, a sign-out or the closing of the tab ends what is running on a page. */
export function useAskBeforeLeaving(isRunning: () => boolean, question: Question) {
  const { confirm } = useConfirm()
  const shown = useShown()
  const ask = async () => !shown.value || !isRunning() || confirm(question)
  questions.add(ask)

  // Unlike a guard of the page this comes after the one with which Back closes a dialog.
  const removeGuard = useRouter().beforeEach(
    (to, from) => to.path === from.path || to.path === '/maintenance' || ask(),
  )

  useEventListener(() => (isRunning() ? window : undefined), 'beforeunload', askBrowser)

  onScopeDispose(() => {
    questions.delete(ask)
    removeGuard()
  })
}
