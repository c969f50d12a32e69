import { ref, shallowRef } from 'vue'
import { useApi } from '@/api'
import { isNetworkError } from '@/api/errors'
import type { ExportKey } from '@/api/ExportAPI'
import type { DataExport } from '@/records/export'
import { usePoll } from '@/composables/usePoll'

const PAUSE = 3000

/** Asks for all that the network holds about somebody, and follows how far that is while the screen is open. */
export function useDataExport() {
  const api = useApi()
  const status = shallowRef<DataExport>()
  const failure = ref<'offline' | 'refused'>()
  let key: ExportKey | undefined

  usePoll(async () => {
    if (status.value?.completed || failure.value === 'refused') return
    try {
      if (key) status.value = await api.export.fetch(key)
      else key = await api.export.start()
      failure.value = key.tag ? undefined : 'refused'
    } catch (error) {
      failure.value = isNetworkError(error) ? 'offline' : 'refused'
    }
  }, PAUSE)

  return { status, failure }
}
