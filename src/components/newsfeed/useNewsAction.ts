import { ref } from 'vue'
import { useFailure } from '@/composables/useFailure'
import { showToast } from '@/utils/toasts'

/** Runs one change at a time, for small buttons that have no room for a failure message beside them. */
export function useNewsAction() {
  const busy = ref(false)
  const { failure, attempt } = useFailure()

  async function run(change: () => Promise<unknown>) {
    if (busy.value) return
    busy.value = true
    await attempt(change)
    busy.value = false
    if (failure.value) showToast({ title: 'Sorry', text: failure.value, variant: 'danger' })
  }

  return { busy, run }
}
