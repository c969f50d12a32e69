import { computed } from 'vue'
import type { NotificationSettings, UserSettings } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { NOTIFIED_BY } from '@/utils/constants'
import { useMe } from './useMe'

let lastSave: Promise<unknown> = Promise.resolve()

/**
 * One's own preferences. The server keeps them as one record, so each change sends all of them. What is shown
 * changes once the server has accepted it.
 */
export function useSettings() {
  const auth = useAuthStore()
  const { me, fetchMe } = useMe()

  async function save(change: (held: UserSettings) => Partial<UserSettings>) {
    // Saving before the settings have loaded would overwrite those on the server.
    if (!me.value?.settings) await fetchMe(['me'], true)
    const held = me.value?.settings ?? {}
    await auth.saveAndGet({ settings: { ...held, ...change(held) } })
  }

  /** Changes made in quick succession wait for each other: a record sent too early would undo the one before. */
  function saveSettings(change: (held: UserSettings) => Partial<UserSettings>): Promise<void> {
    const turn = lastSave.then(() => save(change))
    lastSave = turn.catch(() => {})
    return turn
  }

  return {
    settings: computed(() => me.value?.settings ?? {}),
    /** How one wants to hear of chat messages. */
    notifications: computed(() => ({ ...NOTIFIED_BY, ...me.value?.settings?.notifications })),
    saveSetting: <Name extends keyof UserSettings>(name: Name, value: UserSettings[Name]) =>
      saveSettings(() => ({ [name]: value })),
    saveNotification: (name: keyof NotificationSettings, on: boolean) =>
      saveSettings(({ notifications }) => ({
        notifications: { ...NOTIFIED_BY, ...notifications, [name]: on },
      })),
  }
}
