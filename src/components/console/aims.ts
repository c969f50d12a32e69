import type { UserSettings } from '@/records/user'
import { dayjs } from '@/utils/dates'

const DAYS = 365

/**
 * Whether a year has passed since somebody last saw the aims. Without their settings nobody knows, and the
 * time of the next showing couldn't be kept.
 */
export const aimsAreDue = (settings?: UserSettings) =>
  !!settings && (!settings.lastaimsshow || dayjs().diff(settings.lastaimsshow, 'day') >= DAYS)
