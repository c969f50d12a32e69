import { whenever } from '@vueuse/core'
import { watch } from 'vue'
import { useConfirm } from '@/composables/useConfirm'
import { useDecision } from '@/composables/useDecision'
import { useLoad } from '@/composables/useLoad'
import { useMe } from '@/composables/useMe'
import { useMiscValue } from '@/composables/useMiscValue'
import { onLeave } from '@/composables/useShown'
import type { ModConfig } from '@/records/modconfig'
import { useModConfigsStore } from '@/store/modconfigs'
import { logFailure } from '@/utils/logFailure'

const factsOf = (config?: ModConfig | null) => ({
  id: config?.id,
  name: config?.name,
  stdmsgs: config?.stdmsgs.flatMap(({ title, body }) => [title, body]),
})

/** Which configuration is open in the settings. The device remembers the choice. */
export function useChosenConfig() {
  const modconfigs = useModConfigsStore()
  const { loggedIn, myGroups } = useMe()
  const { confirm } = useConfirm()
  const configid = useMiscValue('settingsconfig')

  const load = useLoad(
    () => configid.value,
    (id) => modconfigs.fetchConfig({ id, configuring: true }),
    { cached: (id) => (modconfigs.current?.id === id ? modconfigs.current : undefined) },
  )

  const refresh = () => modconfigs.refresh().catch(logFailure('Configurations not refreshed'))

  // Somebody has deleted it, or it is no longer shared.
  whenever(
    () => load.status === 'missing',
    () => {
      configid.value = undefined
      void refresh()
    },
  )

  // Choosing a configuration in the Community tab changes who uses it.
  watch(() => myGroups.value.map((group) => group.configid).join(), load.reload)

  // The moderation pages take their buttons from the list.
  onLeave(() => loggedIn.value && refresh())

  /** Creates a configuration: an empty one, or a copy of the one with this id. Opens it unless another was chosen. */
  async function create(name: string, id?: number) {
    const before = configid.value
    const created = await modconfigs.add({ name, id, configuring: true })
    if (configid.value === before) configid.value = created
  }

  const { decide, accept } = useDecision({
    noun: 'configuration',
    names: { name: 'name', stdmsgs: 'messages' },
    shown: () => factsOf(load.data),
    async read() {
      await modconfigs.rereadConfig(configid.value!)
      return load.data && factsOf(load.data)
    },
  })

  // This page's own edits change the configuration in place. A refresh, which may bring others' edits, replaces it.
  watch(
    () => [load.data, factsOf(load.data)] as const,
    ([config, { name, stdmsgs }], [before, last]) =>
      config === before && accept(() => (name === last.name ? { stdmsgs } : { name })),
  )

  async function remove({ id, name }: ModConfig) {
    if (!(await confirm({ title: `Delete: ${name}`, danger: true }))) return false
    await decide(() => modconfigs.delete({ id }))
    if (configid.value === id) configid.value = undefined
  }

  return { configid, load, create, remove }
}
