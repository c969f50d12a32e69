import { shallowRef, watch } from 'vue'
import { useApi } from '@/api'
import { isNetworkError, isRefusal } from '@/api/errors'
import type { ExportKey } from '@/api/ExportAPI'
import { useMe } from '@/composables/useMe'
import { usePoll } from '@/composables/usePoll'
import type { DataExport } from '@/records/export'

const PAUSE = 3000

/** Requests a data export, and polls its progress while the screen is open. */
export function useDataExport() {
  const api = useApi()
  const status = shallowRef<DataExport>()
  const error = shallowRef<unknown>()
  let key: ExportKey | undefined

  const pollNow = usePoll(async () => {
    // Without a network the polling goes on; any other failure ends it.
    if (status.value?.completed || (error.value && !isNetworkError(error.value))) return
    try {
      if (key) status.value = await api.export.fetch(key)
      else key = await api.export.start()
      error.value = undefined
    } catch (failure) {
      error.value = failure
    }
  }, PAUSE)

  function retry() {
    // An export that the server doesn't know is asked for anew.
    if (isRefusal(error.value)) key = undefined
    error.value = undefined
    return pollNow()
  }

  const { loggedIn } = useMe()
  watch(loggedIn, () => loggedIn.value && error.value && retry())

  return { status, error, retry }
}
