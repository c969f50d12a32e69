import { nextTick } from 'vue'
import { explain } from '@/api/errors'
import type { Dialog } from '@/composables/dialogs'
import { useForm } from '@/composables/useForm'
import { PhoneError } from '@/phone'
import { announceDone } from '@/utils/announce'

interface MainAction {
  ok?: string
  action?: () => unknown
  disabled?: boolean
  invalidText?: string
}

const describeFailure = (error: unknown) => (error instanceof PhoneError ? error.message : explain(error))

/** Makes a dialog the form of its fields: runs its action one press at a time, and closes it on success. */
export function useMainAction(
  { visible, busy, edited, close }: Pick<Dialog, 'visible' | 'busy' | 'edited' | 'close'>,
  main: MainAction,
  keepAs?: string,
) {
  let result: unknown
  const action = async () => (result = await main.action?.())
  const form = useForm(action, { invalidText: main.invalidText, describeFailure, keepAs })

  async function submit() {
    if (busy.value || !visible.value || main.disabled) return
    const field = document.activeElement as HTMLElement | null
    busy.value = true
    const succeeded = await form.submit()
    busy.value = false
    if (succeeded) edited.value = false
    if (succeeded && main.action && main.ok) announceDone(main.ok)
    if (succeeded && result !== 'stay open') return close(true)
    // It was dismissed while the action ran.
    if (!visible.value) return close()
    // The fields could not have the focus meanwhile.
    await nextTick()
    if (document.activeElement === document.body) field?.focus({ preventScroll: true })
  }

  return { submit, sending: form.busy, failure: form.failure, forgetKept: form.forgetKept }
}
