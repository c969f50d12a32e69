import { useDialog, type DialogOptions } from '@/composables/useDialog'
import { useMe } from '@/composables/useMe'

/** The dialog for one's own introduction. A text that was left there is back wherever it is opened next. */
export function useAboutMeDialog(options?: DialogOptions) {
  const { myid } = useMe()
  const { open, isOpen } = useDialog(() => import('./AboutMeModal.vue'), options)
  return { isOpen, open: (review = false) => open({ id: myid.value!, review }) }
}
