import { kinks } from '@turf/kinks'
import { geoJSONToWkt } from 'betterknown'
import { computed, markRaw, ref, shallowRef } from 'vue'
import { DISCARD, useConfirm } from '@/composables/useConfirm'
import { useMe } from '@/composables/useMe'
import type { Location } from '@/records/location'
import { readShape, type Shape } from '@/utils/readShape'
import type { GroupArea } from '../shapes'
import type { AreaDraft } from './useAreaEdit'

/** The draft of the selected area. */
export interface Selection {
  /** Only for a stored postcode area. */
  id?: number
  /** Only for a community's core or posting area. */
  kind?: GroupArea['kind']
  name: string
  wkt: string
  /** The outline that editing starts from. Absent where it can't be edited. */
  shape?: Shape
  /** Its corners can be dragged. */
  editable: boolean
  /** The edited outline crosses itself. */
  intersects?: boolean
}

const QUESTION = { ...DISCARD, message: 'What you have changed in the selected area is not saved.' }

export function useAreaSelection() {
  const { supportOrAdmin } = useMe()
  const selection = ref<Selection>()
  /** Differs for each selection, so that a failure or a late answer stays with its own card. */
  const selectionKey = ref(0)
  /** While a new outline is being drawn, a tap adds a corner and selects nothing. */
  const drawing = ref(false)
  const { confirm } = useConfirm()
  /** The selected area as it is stored. */
  const stored = shallowRef<Partial<Selection>>({})
  const isEdited = computed(() => {
    const { name, wkt } = selection.value ?? stored.value
    return name !== stored.value.name || wkt !== stored.value.wkt
  })

  function select({ shape, ...draft }: Selection) {
    selection.value = { ...draft, shape: shape && markRaw(shape) }
    selectionKey.value++
  }

  const clearSelection = () => void (selection.value = undefined)

  /** Selects an area that is stored. */
  async function selectStored(area: Selection) {
    if (isEdited.value && !(await confirm(QUESTION))) return
    stored.value = area
    select(area)
  }

  return {
    selection,
    selectionKey,
    drawing,
    isEdited,

    selectLocation({ id, name, polygon = '' }: Location) {
      if (drawing.value) return
      void selectStored({ id, name, wkt: polygon, shape: readShape(polygon), editable: false })
    },

    selectGroupArea({ kind, name, wkt, shape }: GroupArea) {
      // These lie under every postcode area, so a finger that misses a handle would discard the draft.
      const reshaping = selection.value?.editable && !selection.value.kind
      if (drawing.value || reshaping) return
      const editable = supportOrAdmin.value
      void selectStored({ kind, name, wkt, shape: editable ? shape : undefined, editable })
    },

    /** A drawing replaces the outline of the selected postcode area, or else starts a new one. */
    selectDrawing(shape: Shape) {
      if (!selection.value) stored.value = {}
      const { id, name = '' } = selection.value ?? {}
      select({ id, name, wkt: geoJSONToWkt(shape), shape, editable: true })
    },

    showHandles() {
      if (selection.value && !drawing.value) selection.value.editable = true
    },

    shapeChanged(shape: Shape) {
      if (!selection.value) return
      selection.value.wkt = geoJSONToWkt(shape)
      selection.value.intersects = kinks(shape).features.length > 0
    },

    /** Shows what a colleague has changed in the selected area. */
    follow(draft: AreaDraft, current: AreaDraft) {
      if (!selection.value) return
      if (draft.wkt !== selection.value.wkt) {
        const shape = readShape(draft.wkt)
        Object.assign(selection.value, { shape: shape && markRaw(shape), intersects: false })
      }
      Object.assign(selection.value, draft)
      stored.value = { ...stored.value, ...current }
    },

    clearSelection,

    /** What is changed in a stored area goes at once, a new one only after a question. */
    async cancel() {
      const { id, kind } = selection.value ?? {}
      if (id || kind || (await confirm(QUESTION))) clearSelection()
    },
  }
}
