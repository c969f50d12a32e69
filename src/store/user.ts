import { defineStore } from 'pinia'
import { MissingPayloadError } from '@/api/errors'
import type { Place } from '@/api/MembershipsAPI'
import type { AccountPair, NewRating, UserChanges, UserQuery, UserSearch } from '@/api/UserAPI'
import type { SupportedUser } from '@/records/support'
import type { UserSettings } from '@/records/user'
import { newest } from './newest'
import { keep, refreshAfterChange, type Cache } from './cache'
import { SaveQueue } from './SaveQueue'

interface UserState {
  list: Cache<SupportedUser>
}

const settingsSaves = new SaveQueue()

/** Other people, as far as the person signed in may see them. */
export const useUserStore = defineStore('user', {
  state: (): UserState => ({ list: {} }),

  saved: ({ list }) => ({ list: newest(list) }),

  getters: {
    get:
      (state) =>
      (id: number | string | null | undefined): SupportedUser | undefined =>
        state.list[Number(id)],
  },

  actions: {
    async fetch(query: UserQuery) {
      const user = await this.$api.user.fetch(query)
      if (!user) return
      // These come only when asked for; a fetch without them doesn't mean that they are gone.
      const { info, emailhistory } = this.list[user.id] ?? {}
      keep(this.list, [{ info, emailhistory, ...user }])
    },

    async search(query: UserSearch): Promise<SupportedUser[]> {
      const found = await this.$api.user.search(query)
      keep(
        this.list,
        found.map((user) => ({ info: this.list[user.id]?.info, ...user })),
      )
      return found
    },

    /** Shows that a membership has ended, also when the refresh after it fails. */
    dropMembership({ userid, groupid }: Place) {
      const user = this.list[userid]
      if (user) user.memberof = user.memberof?.filter(({ id }) => id !== groupid)
    },

    async refresh(id: number) {
      if (this.list[id]) await refreshAfterChange(this.fetch({ id, info: true }))
    },

    async edit(changes: UserChanges) {
      await this.$api.user.save(changes)
      const { id, groupid, password, ourPostingStatus, emailfrequency, ...visible } = changes
      Object.assign(this.list[id] ?? {}, visible)
      await this.refresh(id)
    },

    /** The server replaces settings as a whole, so they are read first: the member may have changed them. */
    editSettings(id: number, change: (held: UserSettings) => UserSettings) {
      return settingsSaves.save(id, async () => {
        const user = await this.$api.user.fetch({ id })
        if (!user) throw new MissingPayloadError('user')
        const held = user.settings ?? {}
        await this.edit({ id, settings: { ...held, ...change(held) } })
      })
    },

    /** Opens an account for an address; resolves to its id, also when there was one already. */
    async add({ email }: { email: string }): Promise<number | undefined> {
      return (await this.$api.user.add(email)).id
    },

    async addEmail({ id, email, primary }: { id: number; email: string; primary: boolean }) {
      await this.$api.user.addEmail(id, email, primary)
      await this.refresh(id)
    },

    async removeEmail({ id, email }: { id: number; email: string }) {
      await this.$api.user.removeEmail(id, email)
    },

    async merge(accounts: AccountPair) {
      await this.$api.user.merge(accounts)
    },

    async rate(rating: NewRating) {
      await this.$api.user.rate(rating)
      await refreshAfterChange(this.fetch({ id: rating.id, info: true }))
    },

    async ratingReviewed({ id }: { id: number }) {
      await this.$api.user.ratingReviewed(id)
    },

    async unbounce({ id }: { id: number }) {
      await this.$api.user.unbounce(id)
    },

    emailIsInUse({ email }: { email: string }): Promise<boolean> {
      return this.$api.user.isInUse(email)
    },
  },
})
