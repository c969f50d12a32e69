import { useOnline } from '@vueuse/core'
import { computed, onScopeDispose, ref, watch } from 'vue'
import { useApi } from '@/api'
import { connected } from '@/api/connection'
import { explain, isNetworkError, NetworkError } from '@/api/errors'
import type { ImageUpload } from '@/api/ImageAPI'
import type { UploadedImage } from '@/records/image'
import { useComposeStore } from '@/store/compose'
import { isMissingCode } from '@/utils/isMissingCode'
import { logFailure } from '@/utils/logFailure'
import { shrinkPhoto } from '@/utils/photos'

export interface Photo {
  id: number
  file: File
  /** The address of the scaled-down photo, once there is one. */
  preview?: string
  /** How much of it has been sent, from 0 to 1. */
  progress: number
  /** Why the upload failed. */
  failure: string
  /** It failed for want of a connection, and is sent again once there is one. */
  waits?: boolean
  /** The server's record of the uploaded photo. */
  image?: UploadedImage
  sending: AbortController
}

interface Listener {
  uploaded: (image: UploadedImage) => void
  /** No photo is left that could still be sent. */
  finished: () => void
}

// A page may have several uploaders, and waits for all of them.
const busyUploaders = new Set<symbol>()

/** Sends photos one after the other. The records that they are for can't be sent meanwhile. */
export function usePhotoUpload(purpose: Omit<ImageUpload, 'photo'>, { uploaded, finished }: Listener) {
  const api = useApi()
  const compose = useComposeStore()
  const photos = ref<Photo[]>([])
  let lastId = 0
  let last = Promise.resolve()

  const uploader = Symbol()

  function mark() {
    if (photos.value.some(({ image, failure }) => !image && !failure)) busyUploaders.add(uploader)
    else busyUploaders.delete(uploader)
    compose.setUploading(busyUploaders.size > 0)
  }

  function add(file: File) {
    photos.value.push({ id: ++lastId, file, progress: 0, failure: '', sending: new AbortController() })
    queue(photos.value.at(-1)!)
  }

  function retry(photo: Photo) {
    photo.progress = 0
    photo.failure = ''
    photo.waits = false
    queue(photo)
  }

  const online = useOnline()
  const isBack = computed(() => online.value && connected.value)
  watch(isBack, () => isBack.value && photos.value.filter(({ waits }) => waits).forEach(retry))

  function queue(photo: Photo) {
    mark()
    last = last.then(() => send(photo))
  }

  async function send(photo: Photo) {
    const { signal } = photo.sending
    if (signal.aborted) return
    try {
      const small = await shrinkPhoto(photo.file)
      if (signal.aborted) return
      photo.preview ??= URL.createObjectURL(small)
      const progress = (sent: number, total?: number) => (photo.progress = total ? sent / total : 0)
      photo.image = await api.image.upload({ photo: small, ...purpose }, { signal, progress })
    } catch (reason) {
      if (signal.aborted) return
      logFailure('Photo not sent')(reason)
      // The converter for an iPhone's photos is loaded with the first of them.
      const error = isMissingCode(reason) ? new NetworkError() : reason
      photo.failure = explain(error, "We can't read this photo.")
      photo.waits = isNetworkError(error)
    }
    mark()
    if (!photo.image) return
    uploaded(photo.image)
    finish()
  }

  /** Cancels a photo that is under way. */
  function remove(photo: Photo) {
    photo.sending.abort()
    if (photo.preview) URL.revokeObjectURL(photo.preview)
    photos.value = photos.value.filter(({ id }) => id !== photo.id)
    mark()
  }

  function finish() {
    if (!photos.value.length || photos.value.some(({ image }) => !image)) return
    photos.value.forEach(remove)
    finished()
  }

  onScopeDispose(() => photos.value.forEach(remove))

  return {
    photos,
    add,
    retry,
    remove(photo: Photo) {
      remove(photo)
      finish()
    },
  }
}
