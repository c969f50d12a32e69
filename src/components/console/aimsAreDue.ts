import type { UserSettings } from '@/records/user'
import { dayjs } from '@/utils/dates'

const DAYS = 365

/** Whether the aims were last shown over a year ago. False without the settings, which hold that date. */
export const aimsAreDue = (settings?: UserSettings) =>
  !!settings && (!settings.lastaimsshow || dayjs().diff(settings.lastaimsshow, 'day') >= DAYS)
