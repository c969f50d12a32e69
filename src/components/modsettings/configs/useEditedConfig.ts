import { computed } from 'vue'
import { useMe } from '@/composables/useMe'
import type { ModConfig } from '@/records/modconfig'
import { useModConfigsStore } from '@/store/modconfigs'

/** The configuration in the settings tab, which has fetched it already. A locked one can only be read and copied. */
export function useEditedConfig() {
  const modconfigs = useModConfigsStore()
  const { myid } = useMe()

  // A sign-out empties the store before an open dialog has been removed.
  const config = computed<ModConfig>((last) => modconfigs.current ?? last!)
  const locked = computed(() => !!config.value.protected && config.value.createdby !== myid.value)

  return { config, locked }
}
