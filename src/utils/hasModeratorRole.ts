import type { SystemRole } from '@/records/user'

/** Whether somebody is a moderator, a Support volunteer or an administrator. */
export const hasModeratorRole = (user?: { systemrole?: SystemRole } | null) =>
  ['Moderator', 'Support', 'Admin'].includes(user?.systemrole ?? '')
