/*
 * Reads and changes the admins, which are messages to the members of a group, through the single
 * path `/admin`. The HTTP method tells creating, changing and deleting apart, while holding and
 * releasing are POSTs that name their action.
 */
import type { Admin } from '@/records/admin'
import { BaseAPI } from './BaseAPI'
import { listOf, withDefaults } from './payload'

export interface NewAdmin {
  /** None suggests it to every group. */
  groupid: number | null
  subject: string
  text: string
  ctatext?: string | null
  ctalink?: string | null
}

/**
 * Each change must say whether the admin stays pending, and the group can't be changed.
 */
export type AdminChanges = { id: number; pending: 0 | 1 } & Partial<Omit<NewAdmin, 'groupid'>>

export class AdminsAPI extends BaseAPI {
  async fetch(query: { groupid?: number | null }) {
    const admins = listOf<Admin>(await this.$get('/admin', query), 'admins')
    return admins.map((admin) => withDefaults(admin, { subject: '', text: '', created: '' }))
  }

  async add(admin: NewAdmin) {
    return (await this.$postOnce<{ id: number }>('/admin', admin)).id
  }

  /** `pending` 0 approves it, which mails it to the members. */
  async patch(changes: AdminChanges) {
    // Mail can't be taken back, so an approval takes the `Once` variant, while an edit that stays
    // pending goes through the plain one.
    await (changes.pending ? this.$patch('/admin', changes) : this.$patchOnce('/admin', changes))
  }

  async del(admin: { id: number }) {
    await this.$del('/admin', admin)
  }

  async hold(id: number) {
    await this.$post('/admin', { id, action: 'Hold' })
  }

  async release(id: number) {
    await this.$post('/admin', { id, action: 'Release' })
  }
}
