import { computed, ref, shallowReactive } from 'vue'
import { useApi } from '@/api'
import type { ImageKind } from '@/records/image'

export type Direction = 'left' | 'right'

interface Photo {
  id?: number | null
  address?: string | null
}

const DEGREES: Record<Direction, number> = { left: 90, right: -90 }

// A turned photo keeps its address, so a time in the query gets it past the browser's cache: the time
// at which it was turned here, or else the app's start, since other people turn photos too.
const started = Date.now()
const changedAt = shallowReactive(new Map<string, number>())

/** Turns a stored picture of any kind. Show it from `source`, which changes wherever the picture is in use. */
export function usePhotoRotation(kind: ImageKind, photo: () => Photo | null | undefined) {
  const api = useApi()
  const turning = ref<Direction>()
  const keyOf = (id: Photo['id']) => `${kind}/${id}`

  const source = computed(() => {
    const { id, address } = photo() ?? {}
    if (!address) return undefined
    return `${address}${address.includes('?') ? '&' : '?'}${changedAt.get(keyOf(id)) ?? started}`
  })

  /** Fetches the picture again, as after an upload that kept the address. */
  function reload(id = photo()?.id) {
    changedAt.set(keyOf(id), Date.now())
  }

  async function rotate(direction: Direction) {
    const id = photo()?.id
    if (!id || turning.value) return
    turning.value = direction
    try {
      await api.image.rotate(id, DEGREES[direction], kind)
      reload(id)
    } finally {
      turning.value = undefined
    }
  }

  return { source, turning, rotate, reload }
}
