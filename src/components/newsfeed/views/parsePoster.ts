import { twem } from '@/utils/emoji'

const textOf = (value: unknown) => (typeof value === 'string' ? twem(value).trim() : '')
const numberOf = (value: unknown) => parseFloat(String(value))

function parse(json: string): Record<string, unknown> {
  try {
    return JSON.parse(json) ?? {}
  } catch {
    console.log('Invalid noticeboard', json)
    return {}
  }
}

/** Where a poster was put up, from the JSON in its item's message. Whatever is missing or broken is left empty. */
export function parsePoster(message?: string | null) {
  const info = parse(message ?? '')
  const [lat, lng] = [numberOf(info.lat), numberOf(info.lng)]
  return {
    title: textOf(info.title),
    name: textOf(info.name),
    description: textOf(info.description),
    position: Number.isFinite(lat + lng) ? { lat, lng } : undefined,
  }
}
