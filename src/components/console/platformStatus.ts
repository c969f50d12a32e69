import type { PlatformStatus } from '@/records/status'

// So long may the servers keep silent before we say that we don't know.
const PATIENCE = 60_000

export type Headline = 'Not sure' | 'Error' | 'Warning' | 'Fine'

/** What the light says: an error before a warning, and nothing that is no longer known. */
export function headlineOf(status: PlatformStatus | undefined, updated: number, now: number): Headline {
  if (!status || now - updated >= PATIENCE) return 'Not sure'
  if (status.error) return 'Error'
  return status.warning ? 'Warning' : 'Fine'
}
