import { defineStore } from 'pinia'
import type { AdminChanges, NewAdmin } from '@/api/AdminsAPI'
import type { Admin } from '@/records/admin'
import { useAuthStore } from './auth'
import { keep, StaleIds, type Cache } from './cache'
import { sendChange } from './sendChange'
import { findAdded, sendNew } from './sendNew'

const staleIds = new StaleIds()

/** The mails from volunteers to all members of their groups, waiting and sent. */
export const useAdminsStore = defineStore('admins', {
  state: () => ({ list: {} as Cache<Admin> }),

  saved: () => ({}),

  getters: {
    get: (state) => (id: number) => state.list[id] as Admin | undefined,
  },

  actions: {
    /** Resolves to the mails of a group, or of all one's groups. */
    async fetch(query: { groupid?: number | null }): Promise<Admin[]> {
      const began = staleIds.now()
      const admins = await this.$api.admins.fetch(query)
      keep(this.list, staleIds.present(admins, began))
      return admins.flatMap(({ id }) => this.list[id] ?? [])
    },

    async add(admin: NewAdmin) {
      const find = findAdded(
        () => Object.values(this.list),
        ({ pending, groupid, text }) =>
          !!pending && text === admin.text && (!admin.groupid || groupid === admin.groupid),
      )
      await sendNew(admin, () => this.$api.admins.add(admin), { reread: this.reread, find })
    },

    async edit(changes: AdminChanges) {
      await this.send(this.$api.admins.patch(changes), () => this.change(changes.id, changes))
    },

    async hold({ id }: { id: number }) {
      const held = { heldby: useAuthStore().user?.id, heldat: new Date().toISOString() }
      await this.send(this.$api.admins.hold(id), () => this.change(id, held))
    },

    async release({ id }: { id: number }) {
      await this.send(this.$api.admins.release(id), () => this.change(id, { heldby: null, heldat: null }))
    },

    approve({ id }: { id: number }) {
      return this.edit({ id, pending: 0 })
    },

    async delete({ id }: { id: number }) {
      await this.send(this.$api.admins.del({ id }), () => this.removeFromCache({ id }))
    },

    send(request: Promise<unknown>, apply: () => void) {
      return sendChange(request, { apply, reread: this.reread, isComplete: true })
    },

    /** Shows all mails as the server now has them. */
    async reread() {
      const held = Object.values(this.list)
      for (const { id } of held) staleIds.add(id)
      const current = new Set((await this.fetch({})).map(({ id }) => id))
      for (const { id } of held) if (!current.has(id)) this.removeFromCache({ id })
    },

    removeFromCache({ id }: { id: number }) {
      staleIds.add(id)
      delete this.list[id]
    },

    change(id: number, changes: Partial<Admin>) {
      staleIds.add(id)
      if (this.list[id]) Object.assign(this.list[id], changes)
    },
  },
})
