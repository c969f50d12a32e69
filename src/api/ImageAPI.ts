import { isAxiosError } from 'axios'
import type { Answer } from '@/records/common'
import type { ImageKind, UploadedImage } from '@/records/image'
import { BaseAPI } from './BaseAPI'
import { APIError, NetworkError } from './errors'
import { apiAddress } from './http'
import { idleTimeout } from './idleTimeout'

export interface ImageUpload {
  photo: Blob
  /** The kind of image, such as "Message". */
  imgtype: string
  /** The kind of record that it is for, such as "message". */
  imgflag: string
  ocr?: boolean
  identify?: boolean
  /** The record that it belongs to, or else its group. */
  msgid?: number | null
  groupid?: number | null
}

interface Transfer {
  signal?: AbortSignal
  progress?: (sent: number, total?: number) => void
}

const PATH = '/image'

/** Names the kind of photo that an id belongs to. Without any, it is a post's. */
const KIND_FIELDS: Record<ImageKind, object> = {
  message: {},
  story: { story: 1, imgtype: 'Story' },
  communityevent: { communityevent: true },
  volunteering: { volunteering: true },
  user: { user: true },
}
const TIMEOUT_MS = 60_000

export class ImageAPI extends BaseAPI {
  /** Sent once, since a photo is too large to try again unasked. */
  async upload(upload: ImageUpload, { signal, progress }: Transfer = {}): Promise<UploadedImage> {
    await this.session.restored
    const form = new FormData()
    form.append('photo', upload.photo, 'photo')
    form.append(upload.imgflag, 'true')
    form.append('imgtype', upload.imgtype)
    form.append('ocr', String(!!upload.ocr))
    form.append('identify', String(!!upload.identify))
    if (upload.msgid) form.append('msgid', String(upload.msgid))
    else if (upload.groupid) form.append('groupid', String(upload.groupid))

    const idle = idleTimeout(TIMEOUT_MS)
    signal?.addEventListener('abort', idle.abort)
    if (signal?.aborted) idle.abort()
    try {
      const { data } = await this.http.post<Answer & UploadedImage>(apiAddress(PATH), form, {
        signal: idle.signal,
        onUploadProgress: ({ loaded, total }) => {
          idle.restart()
          progress?.(loaded, total)
        },
      })
      if (data.ret === 0) return data
      throw this.refusal(200, data)
    } catch (error) {
      if (!isAxiosError(error)) throw error
      if (!error.response) throw new NetworkError(`POST ${PATH}`)
      const { status } = error.response
      throw this.refusal(status, { status: `Network error ${status}` })
    } finally {
      idle.stop()
    }
  }

  /** Turns a photo by an angle, so a repeat would turn it further. */
  async rotate(id: number, rotate: number, kind: ImageKind) {
    await this.$postDirect(PATH, { id, rotate, bust: Date.now(), ...KIND_FIELDS[kind] })
  }

  private refusal(status: number, data: Partial<Answer>) {
    return new APIError({ path: PATH, method: 'POST' }, { status, data }, `Photo refused: ${data.status}`)
  }
}
