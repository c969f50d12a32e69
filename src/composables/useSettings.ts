import { computed } from 'vue'
import type { NotificationSettings, UserSettings } from '@/records/user'
import { useAccountStore } from '@/store/account'
import { NOTIFIED_BY } from '@/utils/constants'
import { useMe } from './useMe'

/**
 * One's own preferences. The server keeps them as one record, so each change sends all of them. What is shown
 * changes once the server has accepted it.
 */
export function useSettings() {
  const account = useAccountStore()
  const { me } = useMe()

  return {
    settings: computed(() => me.value?.settings ?? {}),
    /** How one wants to hear of chat messages. */
    notifications: computed(() => ({ ...NOTIFIED_BY, ...me.value?.settings?.notifications })),
    saveSetting: <Name extends keyof UserSettings>(name: Name, value: UserSettings[Name]) =>
      account.saveSettings(() => ({ [name]: value })),
    saveNotification: (name: keyof NotificationSettings, on: boolean) =>
      account.saveSettings(({ notifications }) => ({
        notifications: { ...NOTIFIED_BY, ...notifications, [name]: on },
      })),
  }
}
