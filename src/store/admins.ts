/*
 * Holds the volunteers' mails by id and keeps them in step with the server. Changes to a stored
 * mail go through `send`, which pairs the request with the matching change to the list and a way
 * to read the list again. A new mail has no id to apply, so `add` recognises it in a fresh list
 * instead.
 */
import { defineStore } from 'pinia'
import type { AdminChanges, NewAdmin } from '@/api/AdminsAPI'
import type { Admin } from '@/records/admin'
import { useAuthStore } from './auth'
import { beginRequest, change, drop, keepOnly, type Cache } from './helpers/cache'
import { sendChange } from './helpers/sendChange'
import { findAdded, sendNew } from './helpers/sendNew'

/** The mails from volunteers to all members of their groups, waiting and sent. */
export const useAdminsStore = defineStore('admins', {
  state: () => ({ list: {} as Cache<Admin> }),

  getters: { get: (state) => (id: number) => state.list[id] },

  actions: {
    /** Shows the mails of a group, or of all one's groups, as the server now has them. */
    async fetch({ groupid }: { groupid?: number | null }) {
      const began = beginRequest()
      const mails = await this.$api.admins.fetch({ groupid })
      // The answer covers only the group asked for, so the mails of other groups are passed along
      // to survive. Asked for group 1, a mail of group 2 stays, while one of group 1 that the
      // answer lacks goes. Without a group, the answer alone counts.
      const others = groupid ? Object.values(this.list).filter((mail) => mail.groupid !== groupid) : []
      keepOnly(this.list, [...mails, ...others], began)
    },

    async add(admin: NewAdmin) {
      // Only a waiting mail can be the new one, since an older mail with the same text may have
      // been sent already. The group is compared only if the new mail names one.
      const find = findAdded(
        () => Object.values(this.list),
        ({ pending, groupid, text }) =>
          !!pending && text === admin.text && (!admin.groupid || groupid === admin.groupid),
      )
      await sendNew(admin, () => this.$api.admins.add(admin), {
        reread: this.reread,
        find,
        kind: 'mail to members',
      })
    },

    async edit(changes: AdminChanges) {
      await this.send(this.$api.admins.patch(changes), () => change(this.list, changes.id, changes))
    },

    async hold({ id }: { id: number }) {
      // The time is this device's own, set when the call is made, and stands in the list until the
      // server's record is read.
      const held = { heldby: useAuthStore().user?.id, heldat: new Date().toISOString() }
      await this.send(this.$api.admins.hold(id), () => change(this.list, id, held))
    },

    async release({ id }: { id: number }) {
      await this.send(this.$api.admins.release(id), () =>
        change(this.list, id, { heldby: null, heldat: null }),
      )
    },

    approve({ id }: { id: number }) {
      // Approval is an ordinary edit, so a refused one leaves the mail waiting in the list.
      return this.edit({ id, pending: 0 })
    },

    async delete({ id }: { id: number }) {
      await this.send(this.$api.admins.del({ id }), () => drop(this.list, id))
    },

    send(request: Promise<unknown>, apply: () => void) {
      return sendChange(request, { apply, reread: this.reread, showsAll: true })
    },

    reread() {
      // Without a group the whole list is read, so it serves a change to a mail of whichever
      // group.
      return this.fetch({})
    },
  },
})
