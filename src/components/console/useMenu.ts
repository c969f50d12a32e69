/*
 * Turns the fixed MENU into what one person may see, with the counters of each entry added up into
 * a red and a blue number. The sections and the total are computed, so they follow changes in
 * rights, login and counts.
 */
import { computed } from 'vue'
import { useMe } from '@/composables/useMe'
import type { Permission } from '@/records/user'
import type { WorkCounter } from '@/records/work'
import { useAuthStore } from '@/store/auth'
import { MENU, type MenuEntry } from './menu'

/** The console's menu as somebody sees it, and how much waits in it. */
export function useMenu() {
  const auth = useAuthStore()
  const { hasPermission, loggedIn, supportOrAdmin } = useMe()

  const may = (permission?: Permission) => !permission || hasPermission(permission)
  const isShown = ({ permission, supportOnly }: MenuEntry) =>
    may(permission) && (!supportOnly || supportOrAdmin.value)

  // A counter without a value adds 0, and so does an entry without counters.
  const waitingIn = (counters: WorkCounter[] = []) =>
    counters.reduce((sum, counter) => sum + (auth.work[counter] ?? 0), 0)

  // Entries are filtered before they are counted, and a red badge somebody may not see becomes 0,
  // so neither reaches the total.
  const sections = computed(() =>
    MENU.map(({ heading, entries }) => ({
      heading,
      entries: entries.filter(isShown).map(({ name, link, count, othercount, countPermission }) => ({
        name,
        link,
        red: may(countPermission) ? waitingIn(count) : 0,
        blue: waitingIn(othercount),
      })),
    })),
  )

  /** What the red badges add up to. */
  const total = computed(() =>
    loggedIn.value
      ? sections.value.flatMap(({ entries }) => entries).reduce((sum, { red }) => sum + red, 0)
      : 0,
  )

  return { sections, total }
}
