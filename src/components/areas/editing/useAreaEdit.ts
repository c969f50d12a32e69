import { reactive, type Ref } from 'vue'
import { useDecision } from '@/composables/useDecision'
import { useMergedEdit } from '@/composables/useMergedEdit'
import type { Location } from '@/records/location'
import { useLocationsStore } from '@/store/locations'
import { takeIn } from '@/utils/mergeEdits'
import { readShape } from '@/utils/readShape'

const FIELDS = { name: 'name', outline: 'outline' }

const draftOf = ({ name, polygon }: Pick<Location, 'name' | 'polygon'>) => ({ name, outline: polygon ?? '' })

/** Saves and deletes the postcode area in a form. Other moderators may change a stored one meanwhile. */
export function useAreaEdit(
  id: number | undefined,
  fields: { name: Ref<string>; outline: Ref<string> },
  /** Draws the outline that a colleague has given the area. */
  redraw: (outline: string) => void,
) {
  const locations = useLocationsStore()
  const draft = reactive(fields)

  function stored() {
    const area = id && locations.list[id]
    return area ? draftOf(area) : undefined
  }

  async function reread() {
    await locations.reread(id)
    return stored()
  }

  const before = stored() ?? { ...draft }
  const merge = useMergedEdit<typeof before>('area', FIELDS, (theirs) =>
    readShape(String(theirs)) ? [] : [`“${theirs}”`],
  )

  const { decide } = useDecision({
    noun: 'area',
    names: FIELDS,
    shown: () => stored() ?? before,
    async read() {
      const theirs = await reread()
      if (!theirs) return undefined
      const { name, outline } = takeIn(FIELDS, { before, mine: { ...draft }, theirs })
      draft.name = name
      if (outline !== draft.outline) redraw(outline)
      return theirs
    },
  })

  async function save() {
    const edit = id ? await merge(before, { ...draft }, await reread()) : { merged: draft }
    if (!edit) return false
    const area = { name: edit.merged.name.trim(), polygon: edit.merged.outline.trim(), remap: false }
    await (id ? locations.update({ id, ...area }) : locations.add(area))
  }

  return {
    save,
    remove: (groupid: number) => decide(() => locations.delete({ id: id!, groupid, remap: false })),
  }
}
