import {
  createSharedComposable,
  useDocumentVisibility,
  useElementVisibility,
  useIdle,
  useIntervalFn,
} from '@vueuse/core'
import { computed, watch, type Ref } from 'vue'
import { isDialogOpen } from './dialogs'
import { useShown } from './useShown'

const IDLE_MS = 20_000
const CHECK_MS = 1000
const IDLE_CHECK_MS = 30_000

const useReader = createSharedComposable(() =>
  useIdle(IDLE_MS, { initialState: true, listenForVisibilityChange: false }),
)

/**
 * Runs a check every second while somebody reads a card, which is the one in the middle of the screen. On a page that
 * nobody has touched for a while it runs twice a minute. It waits while something is decided or written on the card.
 */
export function useWhileRead(
  card: Readonly<Ref<HTMLElement | null>>,
  isWaiting: Readonly<Ref<boolean>>,
  check: () => unknown,
) {
  const { idle } = useReader()
  const shown = useShown()
  const visibility = useDocumentVisibility()
  const inMiddle = useElementVisibility(card, { rootMargin: '-49% 0px' })

  const { pause, resume } = useIntervalFn(check, () => (idle.value ? IDLE_CHECK_MS : CHECK_MS), {
    immediate: false,
    immediateCallback: true,
  })
  const isRead = computed(
    () =>
      inMiddle.value &&
      shown.value &&
      visibility.value === 'visible' &&
      !isDialogOpen.value &&
      isWaiting.value,
  )
  watch(isRead, () => (isRead.value ? resume() : pause()))
}
