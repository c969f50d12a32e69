import { computed, shallowRef } from 'vue'
import { copyStdMsgs } from '@/components/modposts/stdmsgs/stdmsgs'
import { useFailure } from '@/composables/useFailure'
import type { ModConfig, StdMsgAction } from '@/records/modconfig'
import { useModConfigsStore } from '@/store/modconfigs'

/** The standard messages of one section. A new order shows at once, and goes back if it is refused. */
export function useMessageOrder(config: () => ModConfig, types: () => StdMsgAction[]) {
  const modconfigs = useModConfigsStore()
  const { failure, attempt } = useFailure()
  const unsaved = shallowRef<{ messageorder: string }>()

  const all = computed(() => copyStdMsgs({ ...config(), ...unsaved.value }))
  const stdmsgs = computed(() => all.value.filter(({ action }) => action && types().includes(action)))

  /** Moves a message within the section. All sections share one order, in which the others keep their sequence. */
  async function move(from: number, to: number) {
    const moved = stdmsgs.value[from]
    const target = stdmsgs.value[to]
    if (!moved || !target) return
    const ids = all.value.filter((stdmsg) => stdmsg !== moved).map(({ id }) => id)
    ids.splice(all.value.indexOf(target), 0, moved.id)

    const change = (unsaved.value = { messageorder: JSON.stringify(ids) })
    await attempt(() => modconfigs.updateConfig({ id: config().id, ...change }))
    if (unsaved.value === change) unsaved.value = undefined
  }

  return { stdmsgs, move, failure }
}
