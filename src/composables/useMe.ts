import { getActivePinia, type Pinia } from 'pinia'
import { computed, effectScope } from 'vue'
import type { Permission } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useMiscStore } from '@/store/misc'
import { hasModeratorRole } from '@/utils/hasModeratorRole'
import { createFetchMe } from './createFetchMe'

const NEWCOMER_MS = 3 * 24 * 60 * 60 * 1000

function createMe() {
  const auth = useAuthStore()
  const misc = useMiscStore()

  const loggedIn = computed(() => !!auth.user?.id)
  // When a sign-in expires, a page that needs one is only hidden, and stays as it is to keep what was typed.
  const me = computed(() => (auth.user?.id ? auth.user : (auth.needsLogin && auth.expiredUser) || undefined))
  const myGroups = computed(() => (me.value ? auth.groups : []))

  const simple = computed(() => {
    if (!me.value) return true
    const choice = me.value.settings?.simple
    if (typeof choice === 'boolean') return choice
    return Date.now() - new Date(me.value.added ?? 0).getTime() < NEWCOMER_MS
  })

  const hasPermission = (permission: Permission) => !!me.value?.permissions?.includes(permission)
  const amAModOn = (groupid: number) => ['Moderator', 'Owner'].includes(auth.member(groupid) ?? '')

  /** Whether one is active on a group, and not its backup. A group without that setting counts as active. */
  function amActiveModOn(groupid: number) {
    const group = auth.groups.find(({ id }) => id === groupid)
    if (!group) return false
    const active = group.mysettings?.active
    return active === undefined || (!!active && amAModOn(groupid))
  }

  return {
    me,
    myid: computed(() => me.value?.id),
    loggedIn,
    /** The sign-in has expired, and the page is hidden until somebody signs in. */
    suspended: computed(() => !!me.value && !loggedIn.value),
    myGroups,
    moderated: computed(() => myGroups.value.filter(({ id }) => amAModOn(id))),
    anyGroups: computed(() => myGroups.value.length > 0),
    myLocation: computed(() => {
      const location = me.value?.settings?.mylocation
      return location?.name ? location : undefined
    }),
    mod: computed(() => hasModeratorRole(me.value)),
    admin: computed(() => me.value?.systemrole === 'Admin'),
    support: computed(() => me.value?.systemrole === 'Support'),
    supportOrAdmin: computed(() => ['Support', 'Admin'].includes(me.value?.systemrole ?? '')),
    simple,
    hasPermissionNewsletter: computed(() => hasPermission('Newsletter')),
    hasPermissionSpamAdmin: computed(() => hasPermission('SpamAdmin')),
    hasPermissionGiftAid: computed(() => hasPermission('GiftAid')),
    supporter: computed(() => !!me.value?.supporter),
    donor: computed(() => !!me.value?.donor),
    amMicroVolunteering: computed(() =>
      ['Basic', 'Moderate', 'Advanced'].includes(me.value?.trustlevel ?? ''),
    ),
    /** Whether the moderators' console is on show. */
    modMode: computed(() => !!misc.get('tendrix')),
    myGroup: (groupid?: number | null) => myGroups.value.find(({ id }) => id === groupid),
    hasPermission,
    amAModOn,
    amActiveModOn,
    fetchMe: createFetchMe(),
  }
}

const created = new WeakMap<Pinia, ReturnType<typeof createMe>>()

/** The person signed in, their groups, roles and rights. Worked out once and shared by all screens. */
export function useMe() {
  const pinia = getActivePinia()!
  let shared = created.get(pinia)
  if (!shared) {
    shared = effectScope(true).run(createMe)!
    created.set(pinia, shared)
  }
  return shared
}
