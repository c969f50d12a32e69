import { computed, ref, shallowReactive } from 'vue'
import { useApi } from '@/api'
import type { ImageKind } from '@/records/image'
import { sendChange } from '@/store/sendChange'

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

const addressAt = (address: string, time: number) => `${address}${address.includes('?') ? '&' : '?'}${time}`

const load = (address: string) =>
  new Promise((resolve, reject) => {
    Object.assign(new Image(), { onload: resolve, onerror: reject, src: address })
  })

/** Turns a stored picture of any kind. Show it from `source`, which changes wherever the picture is in use. */
export function usePhotoRotation(kind: ImageKind, photo: () => Photo | null | undefined) {
  const api = useApi()
  const turning = ref<Direction>()
  const keyOf = (id: Photo['id']) => `${kind}/${id}`

  const source = computed(() => {
    const { id, address } = photo() ?? {}
    return address ? addressAt(address, changedAt.get(keyOf(id)) ?? started) : undefined
  })

  /** Fetches the picture again, as after an upload that kept the address. */
  function reload(id = photo()?.id, time = Date.now()) {
    changedAt.set(keyOf(id), time)
  }

  /** The same, but the picture on show stays until the new one has loaded: the connection may be broken. */
  async function reread(id: number, address?: string | null) {
    const time = Date.now()
    if (address) await load(addressAt(address, time))
    reload(id, time)
  }

  async function rotate(direction: Direction) {
    const { id, address } = photo() ?? {}
    if (!id || turning.value) return
    turning.value = direction
    try {
      await sendChange(api.image.rotate(id, DEGREES[direction], kind), {
        apply: () => reload(id),
        reread: () => reread(id, address),
        isComplete: true,
      })
    } finally {
      turning.value = undefined
    }
  }

  return { source, turning, rotate, reload }
}
