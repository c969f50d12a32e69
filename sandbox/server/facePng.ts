import { crc32, deflateSync } from 'node:zlib'

const SIDE = 192
const SHADES = 16
const SIGNATURE = Buffer.from('89504e470d0a1a0a', 'hex')

function uint32(value: number) {
  const bytes = Buffer.alloc(4)
  bytes.writeUInt32BE(value)
  return bytes
}

function chunk(type: string, data: Buffer) {
  const content = Buffer.concat([Buffer.from(type), data])
  return Buffer.concat([uint32(data.length), content, uint32(crc32(content))])
}

/** From 0 outside the head and shoulders to the last shade inside them, with a soft edge. */
function shadeAt(x: number, y: number) {
  const head = 35 - Math.hypot(x - 96, y - 75)
  const shoulders = 52 - Math.hypot((x - 96) / 1.2, y - 174)
  return Math.round(Math.min(1, Math.max(0, head, shoulders)) * (SHADES - 1))
}

function rgb(hue: number, saturation: number, lightness: number) {
  const range = saturation * Math.min(lightness, 1 - lightness)
  return [0, 8, 4].map((offset) => {
    const step = (offset + hue / 30) % 12
    return Math.round(255 * (lightness - range * Math.max(-1, Math.min(step - 3, 9 - step, 1))))
  })
}

// Eight bits for each pixel, which index the palette. Each row starts with 0, for "not filtered".
const HEADER = chunk('IHDR', Buffer.concat([uint32(SIDE), uint32(SIDE), Buffer.from([8, 3, 0, 0, 0])]))
const places = [...Array(SIDE).keys()]
const rows = places.flatMap((y) => [0, ...places.map((x) => shadeAt(x, y))])
const PIXELS = chunk('IDAT', deflateSync(Buffer.from(rows)))

/** A profile picture. It is a bitmap like a real one, since each SVG picture costs the browser a document. */
export function facePng(hue: number) {
  const palette = Array.from({ length: SHADES }, (_, n) => rgb(hue, 0.45, 0.78 - (0.38 * n) / (SHADES - 1)))
  const colours = chunk('PLTE', Buffer.from(palette.flat()))
  return Buffer.concat([SIGNATURE, HEADER, colours, PIXELS, chunk('IEND', Buffer.alloc(0))])
}
