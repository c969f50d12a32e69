/*
 * Holds the draft of one standard message and keeps it in step with the stored one. A stored
 * message is loaded and taken into the draft once; after that, saving and deciding on a removal
 * read it again, so that a colleague's changes are weighed against the draft. A refused read marks
 * the message as gone, which leads to a refresh of the configuration when the editor is left.
 */
import { whenever } from '@vueuse/core'
import { ref, shallowRef } from 'vue'
import { isRefusal } from '@/api/errors'
import { useDecision } from '@/composables/useDecision'
import { useLoad } from '@/composables/useLoad'
import { useMergedEdit } from '@/composables/useMergedEdit'
import { onLeave } from '@/composables/useShown'
import type { StdMsg } from '@/records/modconfig'
import { useModConfigsStore } from '@/store/modconfigs'
import { useStdMsgsStore } from '@/store/stdmsgs'
import { logFailure } from '@/utils/logFailure'
import { takeIn } from '@/utils/mergeEdits'
import { STDMSG_NAMES, type StdMsgDraft } from './stdMsgFields'

/** The draft of a standard message, new or stored. Colleagues may change or delete a stored one meanwhile. */
export function useStdMsgEdit(configid: number, id?: number) {
  const modconfigs = useModConfigsStore()
  const stdmsgs = useStdMsgsStore()

  // The same object goes to `takeIn` with each version read and to `merge` on saving, so it must
  // not be replaced.
  const before: StdMsgDraft = {}
  const draft = ref<StdMsgDraft>({})
  const shown = shallowRef<StdMsgDraft>({})
  let isGone = false

  function show(theirs: StdMsg) {
    draft.value = takeIn<StdMsgDraft>(STDMSG_NAMES, { before, mine: draft.value, theirs })
    shown.value = theirs
  }

  async function read() {
    try {
      return await stdmsgs.fetch({ id: id! })
    } catch (error) {
      // Another error is passed on, so that a failed request is not mistaken for a deleted
      // message.
      if (!isRefusal(error)) throw error
      isGone = true
      return undefined
    }
  }

  const stored = useLoad(
    () => id,
    (id) => stdmsgs.fetch({ id }),
  )
  // Once, because later versions come in through `read` and are merged where they are needed.
  whenever(() => stored.data, show, { once: true })

  // The message's button owns the dialog, so it stays until somebody has read that a colleague has deleted it.
  const rereadAll = () => modconfigs.rereadConfig(configid).catch(logFailure('Messages not refreshed'))
  onLeave(() => (isGone || stored.status === 'missing') && rereadAll())

  const merge = useMergedEdit<StdMsgDraft>('message', STDMSG_NAMES)
  const { decide, changed } = useDecision({
    noun: 'message',
    names: STDMSG_NAMES,
    shown: () => shown.value,
    async read() {
      const theirs = await read()
      if (theirs) show(theirs)
      return theirs
    },
  })

  async function save() {
    // A new message has nothing to merge with and is added whole.
    if (!id) return stdmsgs.add({ ...draft.value, configid })
    const edit = await merge(before, draft.value, await read())
    // False tells the caller that nothing was sent. After an update the result is undefined.
    if (!edit) return false
    await stdmsgs.update({ id, ...edit.changes })
    // Its button also shows what a colleague has changed.
    void rereadAll()
  }

  // Needs a stored message, since `id` is asserted here and not checked.
  const remove = () => decide(() => stdmsgs.delete({ id: id!, configid }))

  return { draft, stored, changed, save, remove }
}
