import { useEventListener, whenever } from '@vueuse/core'
import { inject, nextTick, toValue, type MaybeRefOrGetter, type Ref } from 'vue'
import { useMiscStore } from '@/store/misc'
import { DIALOG } from './dialogs'
import { useParentForm } from './useForm'

/**
 * Keeps what somebody types in a field on the device, if its form is for something new (`keepAs`), and brings it back when
 * they open the form again after their phone has ended the app.
 */
export function useKeptText(
  text: Ref<string | null | undefined>,
  field: MaybeRefOrGetter<Element | null | undefined>,
  name = '',
) {
  const form = useParentForm()?.keepAs
  if (!form) return
  const misc = useMiscStore()
  const key = `typed-${form}/${name}` as const
  const kept = misc.get(key)
  const shown = text.value ?? ''
  // A field that was hidden for a while shows again what was typed.
  const prepared = kept?.text === shown ? kept.prepared : shown

  if (kept && kept.text !== shown) {
    text.value = kept.text
    // To the page and the dialog around it, this is unsent text like any other.
    whenever(
      () => toValue(field),
      (element) => element.dispatchEvent(new Event('input', { bubbles: true })),
      { once: true, flush: 'post' },
    )
  }

  function keep() {
    const typed = (text.value !== prepared && text.value) || undefined
    if (typed === misc.get(key)?.text) return
    misc.set({ key, value: typed ? { text: typed, prepared, typedAt: Date.now() } : undefined })
  }
  useEventListener(field, 'input', () => nextTick(keep))
  // A dialog that was cancelled still has its text when it is opened again.
  const dialog = inject(DIALOG, undefined)
  whenever(() => dialog?.visible.value, keep)
}
