import { computed } from 'vue'
import type { Location } from '@/records/location'
import type { NotificationSettings, UserSettings } from '@/records/user'
import { useAccountStore } from '@/store/account'
import { useComposeStore } from '@/store/compose'
import { useIsochronesStore } from '@/store/isochrones'
import { NOTIFIED_BY } from '@/utils/constants'
import { logFailure } from '@/utils/logFailure'
import { useMe } from './useMe'

/**
 * One's own preferences. The server keeps them as one record, so each change sends all of them. What is shown
 * changes once the server has accepted it.
 */
export function useSettings() {
  const account = useAccountStore()
  const compose = useComposeStore()
  const isochrones = useIsochronesStore()
  const { me } = useMe()
  const settings = computed(() => me.value?.settings ?? {})

  const saveSetting = <Name extends keyof UserSettings>(name: Name, value: UserSettings[Name]) =>
    account.saveSettings(() => ({ [name]: value }))

  return {
    settings,
    /** How one wants to hear of chat messages. */
    notifications: computed(() => ({ ...NOTIFIED_BY, ...me.value?.settings?.notifications })),
    saveSetting,
    async savePostcode(place: Location) {
      const before = settings.value.mylocation?.id
      if (place.id === before) return
      await saveSetting('mylocation', place)
      // Whoever has moved gives their next thing there.
      if (before && compose.postcode?.id === before) compose.choosePostcode(place)
      // The server moves the travel-time area around it only when the areas are read.
      isochrones.fetch().catch(logFailure('Travel-time areas not refreshed'))
    },
    saveNotification: (name: keyof NotificationSettings, on: boolean) =>
      account.saveSettings(({ notifications }) => ({
        notifications: { ...NOTIFIED_BY, ...notifications, [name]: on },
      })),
  }
}
