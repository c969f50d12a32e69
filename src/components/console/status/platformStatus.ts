import type { PlatformStatus } from '@/records/status'

export type Headline = 'Not sure' | 'Error' | 'Warning' | 'Fine'

/** The overall status: an error takes precedence over a warning. */
export function headlineOf(status?: PlatformStatus): Headline {
  if (!status) return 'Not sure'
  if (status.error) return 'Error'
  return status.warning ? 'Warning' : 'Fine'
}
