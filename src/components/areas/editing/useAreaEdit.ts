import { nextTick, reactive, watch, type Ref } from 'vue'
import { useDecision } from '@/composables/useDecision'
import { useMergedEdit } from '@/composables/useMergedEdit'
import type { Location } from '@/records/location'
import { useLocationsStore } from '@/store/locations'
import { takeIn } from '@/utils/mergeEdits'
import { readShape } from '@/utils/readShape'

const FIELDS = { name: 'name', wkt: 'outline' }

/** What can be edited of a postcode area. */
export type AreaDraft = Record<keyof typeof FIELDS, string>

const draftOf = ({ name, polygon }: Pick<Location, 'name' | 'polygon'>): AreaDraft => ({
  name,
  wkt: polygon ?? '',
})

/** Saves and deletes the postcode area in a form. Other moderators may change a stored one meanwhile. */
export function useAreaEdit(
  id: number | undefined,
  fields: Record<keyof AreaDraft, Ref<string>>,
  /** Shows what a colleague has changed in the area. `draft` has what is left of this person's edit. */
  follow: (draft: AreaDraft, stored: AreaDraft) => void,
) {
  const locations = useLocationsStore()
  const draft = reactive(fields)

  function stored() {
    const area = id && locations.list[id]
    return area ? draftOf(area) : undefined
  }

  const before = stored() ?? { ...draft }
  const merge = useMergedEdit<AreaDraft>('area', FIELDS, (theirs) =>
    readShape(String(theirs)) ? [] : [`“${theirs}”`],
  )

  watch(stored, (theirs) => theirs && follow(takeIn(FIELDS, { before, mine: { ...draft }, theirs }), theirs))

  async function reread() {
    await locations.reread(id)
    await nextTick()
    return stored()
  }

  const { decide } = useDecision({
    noun: 'area',
    names: FIELDS,
    shown: () => stored() ?? before,
    read: reread,
  })

  async function save() {
    const theirs = id ? await reread() : undefined
    const edit = id ? await merge(before, { ...draft }, theirs) : { merged: draft }
    if (!edit) return false
    const area = { name: edit.merged.name.trim(), polygon: edit.merged.wkt.trim(), remap: false }
    await (id ? locations.update({ id, ...area }) : locations.add(area))
  }

  return {
    save,
    remove: (groupid: number) => decide(() => locations.delete({ id: id!, groupid, remap: false })),
  }
}
