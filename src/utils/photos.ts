import { reportFailure } from './telemetry'

/** The longer side of an uploaded photo, in pixels. */
const LONGEST_SIDE = 800
const QUALITY = 0.85

// Some systems give an iPhone's photos no media type, so the file name is checked too.
export const isPhoto = ({ type, name }: File) => type.startsWith('image/') || /\.hei[cf]$/i.test(name)

/** Looks at the first bytes, since photos that were passed on often have the name of another format. */
const isHeic = async (photo: Blob) => /^ftyp(hei|hev|mif1|msf1)/.test(await photo.slice(4, 12).text())

/** An image element stands upright in every browser, which a bitmap doesn't. */
async function decodeUsual(photo: File) {
  const image = new Image()
  image.src = URL.createObjectURL(photo)
  await image.decode().finally(() => URL.revokeObjectURL(image.src))
  return image
}

async function decode(photo: File) {
  if (!(await isHeic(photo))) return decodeUsual(photo)
  // Few browsers can draw these, and the converter is large: it is loaded with the first such photo.
  const { heicTo } = await import('heic-to/csp')
  try {
    return await heicTo({ blob: photo, type: 'bitmap' })
  } catch (error) {
    reportFailure(`Failed to convert HEIC to JPEG size ${photo.size}`)
    throw error
  }
}

/** Prepares a photo for upload: upright, scaled down, and without its location data. */
export async function shrinkPhoto(photo: File): Promise<Blob> {
  const picture = await decode(photo)
  const scale = Math.min(1, LONGEST_SIDE / Math.max(picture.width, picture.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.width * scale)
  canvas.height = Math.round(picture.height * scale)

  const pen = canvas.getContext('2d')!
  pen.fillStyle = 'white'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
  if (picture instanceof ImageBitmap) picture.close()

  return new Promise((resolve, reject) =>
    canvas.toBlob(
      (blob) => (blob ? resolve(blob) : reject(new Error('This photo is too large for your device.'))),
      'image/jpeg',
      QUALITY,
    ),
  )
}
