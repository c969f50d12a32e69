import { explain } from '@/api/errors'
import type { Dialog } from '@/composables/dialogs'
import { useForm } from '@/composables/useForm'
import { PhoneError } from '@/phone'
import { showToast } from '@/utils/toasts'

interface MainAction {
  action?: () => unknown
  disabled?: boolean
  invalidText?: string
}

const describeFailure = (error: unknown) => (error instanceof PhoneError ? error.message : explain(error))

/** Makes a dialog the form of its fields: runs its action one press at a time, and closes it on success. */
export function useMainAction(
  { visible, busy, close }: Pick<Dialog, 'visible' | 'busy' | 'close'>,
  main: MainAction,
) {
  let result: unknown
  const action = async () => (result = await main.action?.())
  const form = useForm(action, { invalidText: main.invalidText, describeFailure })

  async function submit() {
    if (busy.value || !visible.value || main.disabled) return
    busy.value = true
    const succeeded = await form.submit()
    busy.value = false
    if (succeeded && result !== 'stay open') return close(true)
    if (visible.value) return
    // It was dismissed while the action ran, and can't show the failure any more.
    if (form.failure.value) showToast({ title: 'Sorry', text: form.failure.value, variant: 'danger' })
    close()
  }

  return { submit, failure: form.failure }
}
