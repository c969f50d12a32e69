import type { HappeningDate } from '@/records/happening'
import { twem } from '@/utils/emoji'

/** A stored text as it is shown and edited. */
export const readable = (stored?: string | null) => twem(stored ?? '').trim()

export const dateText = (date?: HappeningDate) =>
  [date?.string?.start, date?.string?.end].filter(Boolean).join(' - ')
