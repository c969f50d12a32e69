import { computed } from 'vue'
import { useMe } from '@/composables/useMe'
import type { ModConfig } from '@/records/modconfig'
import { useModConfigsStore } from '@/store/modconfigs'

/** The configuration whose settings are around this. A locked one can only be read and copied. */
export function useEditedConfig() {
  const modconfigs = useModConfigsStore()
  const { myid } = useMe()

  // Another may be open by now, and a sign-out empties the store before an open dialog has been removed.
  const config = computed<ModConfig>((last) => {
    const { current } = modconfigs
    return last && last.id !== current?.id ? last : current!
  })
  const locked = computed(() => !!config.value.protected && config.value.createdby !== myid.value)

  return { config, locked }
}
