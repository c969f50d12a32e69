import { computed, ref, shallowReactive } from 'vue'
import { useApi } from '@/api'
import { ExplainedError } from '@/api/errors'
import type { ImageKind } from '@/records/image'
import { sendChange } from '@/store/helpers/sendChange'
import { logFailure } from '@/utils/logFailure'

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

const keyOf = (kind: ImageKind, id: Photo['id']) => `${kind}/${id}`

/** The address past the browser's cache if the picture was turned here. Else the cache saves a download. */
export function turnedAddress(kind: ImageKind, id: number, address: string) {
  const time = changedAt.get(keyOf(kind, id))
  return time ? addressAt(address, time) : address
}

const load = (address: string) =>
  new Promise<HTMLImageElement>((resolve, reject) => {
    const image = new Image()
    Object.assign(image, { onload: () => resolve(image), onerror: reject, src: address })
  })

const SAMPLE_PX = 16

/** The picture's shape and, if its host lets scripts read it, its rough colours. */
function looksOf(image: HTMLImageElement) {
  const shape = [image.naturalWidth, image.naturalHeight]
  const sample = Object.assign(document.createElement('canvas'), { width: SAMPLE_PX, height: SAMPLE_PX })
  const context = sample.getContext('2d')
  context?.drawImage(image, 0, 0, SAMPLE_PX, SAMPLE_PX)
  try {
    return [...shape, ...(context?.getImageData(0, 0, SAMPLE_PX, SAMPLE_PX).data ?? [])]
  } catch {
    return shape
  }
}

/** Turns a stored picture of any kind. Show it from `source`, which changes wherever the picture is in use. */
export function usePhotoRotation(kind: ImageKind, photo: () => Photo | null | undefined) {
  const api = useApi()
  const turning = ref<Direction>()

  const source = computed(() => {
    const { id, address } = photo() ?? {}
    return address ? addressAt(address, changedAt.get(keyOf(kind, id)) ?? started) : undefined
  })

  /** Fetches the picture again, as after an upload that kept the address. */
  function reload(id = photo()?.id, time = Date.now()) {
    changedAt.set(keyOf(kind, id), time)
  }

  /** The same, but the picture on show stays until the new one has loaded: the connection may be broken. */
  async function reread(id: number, address?: string | null) {
    const time = Date.now()
    if (address) await load(addressAt(address, time))
    reload(id, time)
  }

  /** Shows the picture as it is by now, if somebody else has turned it: a second turn would leave it upside down. */
  async function hasBeenTurned(id: number, address: string) {
    const time = Date.now()
    const images = await Promise.all([load(source.value!), load(addressAt(address, time))]).catch(() => [])
    const [shown, current] = images.map((image) => String(looksOf(image)))
    if (shown !== current) reload(id, time)
    return shown !== current
  }

  async function rotate(direction: Direction) {
    const { id, address } = photo() ?? {}
    if (!id || turning.value) return
    turning.value = direction
    try {
      if (address && (await hasBeenTurned(id, address))) {
        throw new ExplainedError('Somebody else has turned this photo meanwhile.')
      }
      await sendChange(api.image.rotate(id, DEGREES[direction], kind), {
        apply: () => reload(id),
        reread: () => reread(id, address),
        showsAll: true,
      })
      // Pages that are opened later show the plain address, which the browser may have kept from before.
      const options = { cache: 'reload', mode: 'no-cors', credentials: 'include' } as const
      if (address) fetch(address, options).catch(logFailure('Turned photo not fetched'))
    } finally {
      turning.value = undefined
    }
  }

  return { source, turning, rotate, reload }
}
