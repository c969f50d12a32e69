import { ref } from 'vue'
import { explain } from '@/api/errors'
import type { Dialog } from '@/composables/dialogs'
import { PhoneError } from '@/phone'

/** Runs a dialog's action one press at a time, and closes the dialog when it has succeeded. */
export function useMainAction(
  { visible, busy, close }: Pick<Dialog, 'visible' | 'busy' | 'close'>,
  action: () => unknown,
) {
  const failure = ref('')

  async function run() {
    if (busy.value || !visible.value) return
    busy.value = true
    failure.value = ''
    try {
      if ((await action()) !== false) close(true)
    } catch (error) {
      // What a closed dialog can't show goes on to the app's own handler.
      if (!visible.value) throw error
      failure.value = error instanceof PhoneError ? error.message : explain(error)
    } finally {
      busy.value = false
      if (!visible.value) close()
    }
  }

  return { run, failure }
}
