import { computed, shallowRef } from 'vue'
import { copyStdMsgs } from '@/components/modposts/stdmsgs/stdmsgs'
import { useChange } from '@/composables/useChange'
import type { ModConfig, StdMsg, StdMsgAction } from '@/records/modconfig'
import { useModConfigsStore } from '@/store/modconfigs'

interface Move {
  id: number
  /** The message whose place it takes. */
  target: number
  isForward: boolean
}

/** The order after some moves, in which the other messages keep their sequence. */
function reorder(stdmsgs: StdMsg[], moves: Move[]) {
  const ids = stdmsgs.map(({ id }) => id)
  for (const { id, target, isForward } of moves) {
    // A colleague may have deleted one of them.
    if (!ids.includes(id) || !ids.includes(target)) continue
    ids.splice(ids.indexOf(id), 1)
    ids.splice(ids.indexOf(target) + Number(isForward), 0, id)
  }
  return { messageorder: JSON.stringify(ids) }
}

/** The standard messages of one section. A new order shows at once, and goes back if it is refused. */
export function useMessageOrder(config: () => ModConfig, types: () => StdMsgAction[]) {
  const modconfigs = useModConfigsStore()
  const { busy, failure, run } = useChange()
  const unsaved = shallowRef<{ messageorder: string }>()
  let unsent: Move[] = []

  const all = computed(() => copyStdMsgs({ ...config(), ...unsaved.value }))
  const stdmsgs = computed(() => all.value.filter(({ action }) => action && types().includes(action)))

  /** Sends the moves since the last time, over the order that colleagues have made meanwhile. */
  async function send() {
    const { id } = config()
    await modconfigs.rereadConfig(id)
    unsaved.value = reorder(copyStdMsgs(config()), unsent)
    unsent = []
    await modconfigs.updateConfig({ id, ...unsaved.value })
  }

  /** Moves a message within the section. All sections share one order. */
  async function move(from: number, to: number) {
    const moved = stdmsgs.value[from]
    const target = stdmsgs.value[to]
    if (!moved || !target) return
    const step = { id: moved.id, target: target.id, isForward: to > from }
    unsent.push(step)
    unsaved.value = reorder(all.value, [step])
    await run(async () => {
      // Messages may be moved again before the answer comes.
      while (unsent.length) await send()
    })
    if (busy.value) return
    unsaved.value = undefined
    unsent = []
  }

  return { stdmsgs, move, failure }
}
