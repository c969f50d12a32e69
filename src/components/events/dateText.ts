/*
 * Joins a date's start and end texts with a dash, leaving out whichever is missing.
 */
import type { HappeningDate } from '@/records/happening'

export const dateText = (date?: HappeningDate) =>
  [date?.string?.start, date?.string?.end].filter(Boolean).join(' - ')
