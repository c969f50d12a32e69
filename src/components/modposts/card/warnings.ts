import type { Message } from '@/records/message'
import type { ModConfig } from '@/records/modconfig'
import { datetimeshort } from '@/utils/dates'
import { positionOf, posterOf } from '@/utils/posts'

interface Warning {
  text: string
  variant: 'info' | 'warning' | 'danger'
}

const FAR_MILES = 50
const UK = { swlat: 49, swlng: -16, nelat: 64, nelng: 4 }

export function isOutsideUK({ lat, lng }: { lat: number; lng: number }) {
  return lng < UK.swlng || lat < UK.swlat || lng > UK.nelng || lat > UK.nelat
}

/** What a moderator should know before deciding about a post. */
export function warningsOf(message: Message): Warning[] {
  const warnings: Warning[] = []
  const warn = (text: string, variant: Warning['variant'] = 'warning') => warnings.push({ text, variant })

  const [outcome] = message.outcomes ?? []
  const distance = posterOf(message)?.activedistance ?? 0
  const position = positionOf(message)

  if (message.type === 'Other')
    warn('This message needs editing so that we know what kind of post it is.', 'danger')
  if (outcome?.outcome)
    warn(`${outcome.outcome.toUpperCase()} at ${datetimeshort(outcome.timestamp)}`, 'info')
  if (distance > FAR_MILES) warn(`This trovanar recently active on groups ${distance} miles apart.`)
  if (position && isOutsideUK(position))
    warn(
      `This message may be from outside the UK (${position.lat}, ${position.lng}), which means it might be a scam. Please check carefully.`,
    )
  if (message.spamreason) warn(message.spamreason)
  return warnings
}

// A moderator's pattern can take minutes over a very long subject.
const COMPARED_LENGTH = 1000

/** Whether a subject matches the pattern of the moderator's configuration; an invalid pattern is ignored. */
export function isWellFormed(subject: string, config?: ModConfig): boolean {
  if (!config?.coloursubj) return true
  try {
    return new RegExp(config.subjreg ?? '').test(subject.slice(0, COMPARED_LENGTH))
  } catch {
    return true
  }
}
