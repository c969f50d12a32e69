import { computed, shallowRef } from 'vue'
import { copyStdMsgs } from '@/components/modposts/stdmsgs/stdmsgs'
import { useChange } from '@/composables/useChange'
import type { ModConfig, StdMsgAction } from '@/records/modconfig'
import { useModConfigsStore } from '@/store/modconfigs'

/** The standard messages of one section. A new order shows at once, and goes back if it is refused. */
export function useMessageOrder(config: () => ModConfig, types: () => StdMsgAction[]) {
  const modconfigs = useModConfigsStore()
  const { busy, failure, run } = useChange()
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

    unsaved.value = { messageorder: JSON.stringify(ids) }
    await run(async () => {
      // Messages may be moved again before the answer comes.
      for (let sent; sent !== unsaved.value;) {
        sent = unsaved.value
        await modconfigs.updateConfig({ id: config().id, ...sent })
      }
    })
    if (!busy.value) unsaved.value = undefined
  }

  return { stdmsgs, move, failure }
}
