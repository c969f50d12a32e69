import { defineStore } from 'pinia'
import { isRefusal, MissingPayloadError } from '@/api/errors'
import type { MembershipKey } from '@/api/MembershipsAPI'
import type { AccountPair, NewRating, UserChanges, UserQuery, UserSearch } from '@/api/UserAPI'
import type { PostingStatus } from '@/records/member'
import type { SupportedUser } from '@/records/support'
import type { UserSettings } from '@/records/user'
import { pick } from '@/utils/pick'
import { useAccountStore } from './account'
import { useAuthStore } from './auth'
import { beginRequest, change, drop, keep, type Cache } from './helpers/cache'
import { newest } from './helpers/newest'
import { showPerson } from './helpers/people'
import { SaveQueue } from './helpers/SaveQueue'
import { sendChange } from './helpers/sendChange'
import { unlessMade } from './helpers/unlessMade'

interface UserState {
  list: Cache<SupportedUser>
}

// These come only with a search of the Support tools.
const SEARCHED_PARTS = [
  'bans',
  'chatrooms',
  'donations',
  'emailhistory',
  'giftaid',
  'lastpush',
  'loginlink',
  'membershiphistory',
  'newsfeed',
  'newsfeedmodstatus',
  'privateposition',
] as const satisfies (keyof SupportedUser)[]

const NO_SEARCHED_PARTS = Object.fromEntries(SEARCHED_PARTS.map((part) => [part, undefined]))

/** The profile comes only when it is asked for. A fetch without such parts doesn't mean that they are gone. */
const withParts = (older: SupportedUser, newer: SupportedUser): SupportedUser => ({
  ...pick(older, ['info', ...SEARCHED_PARTS]),
  ...newer,
})

const saves = new SaveQueue()

/** Other people, as far as the person signed in may see them. */
export const useUserStore = defineStore('user', {
  state: (): UserState => ({ list: {} }),

  saved: ({ list }) => ({ list: newest(list) }),

  getters: { get: (state) => (id: number | string | null | undefined) => state.list[Number(id)] },

  actions: {
    /** Resolves to nothing for an id that names nobody. */
    async fetch(query: UserQuery): Promise<SupportedUser | undefined> {
      const began = beginRequest()
      const user = await this.$api.user.fetch(query)
      return keep(this.list, user ? [user] : [], began, withParts)[0]
    },

    async search(query: UserSearch): Promise<SupportedUser[]> {
      const began = beginRequest()
      const found = await this.$api.user.search(query)
      keep(
        this.list,
        found.map((user) => ({ ...NO_SEARCHED_PARTS, ...user })),
        began,
        withParts,
      )
      return found
    },

    /** Reads somebody again, with all that moderators see. Every card that shows them follows. */
    async reread(id: number) {
      const found = await this.fetch({ id, info: true }).catch((error) => {
        if (!isRefusal(error)) throw error
      })
      if (!found) drop(this.list, id)
      showPerson(id, found || undefined)
    },

    /** Sends a change about somebody, of which all that show them are told. */
    async send(id: number, request: Promise<unknown>, apply?: () => unknown) {
      await sendChange(request, { apply, reread: () => this.reread(id) })
    },

    dropMembership({ userid, groupid }: MembershipKey) {
      const memberof = this.list[userid]?.memberof?.filter(({ id }) => id !== groupid)
      change(this.list, userid, { memberof })
    },

    async edit(changes: UserChanges) {
      const { id, groupid, password, ourPostingStatus, emailfrequency, ...visible } = changes
      const apply = () => {
        const user = this.list[id]
        if (!user) return
        change(this.list, id, visible)
        const membership = user.memberof?.find((one) => one.id === groupid)
        if (membership && ourPostingStatus) membership.ourpostingstatus = ourPostingStatus as PostingStatus
        if (membership && emailfrequency !== undefined) membership.emailfrequency = emailfrequency
        showPerson(id, user)
      }
      await this.send(id, this.$api.user.save(changes), apply)
    },

    /** The server replaces settings as a whole, so they are read first: the member may have changed them. */
    editSettings(id: number, change: (held: UserSettings) => UserSettings) {
      return saves.save(id, async () => {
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
      await this.send(id, this.$api.user.addEmail(id, email, primary))
    },

    /** Removes one of one's own addresses. */
    async removeEmail({ id, email }: { id: number; email: string }) {
      const auth = useAuthStore()
      const account = useAccountStore()
      await sendChange(this.$api.user.removeEmail(id, email), {
        apply: () => account.dropEmail(email),
        reread: () => auth.reread('me'),
        showsAll: true,
      })
    },

    /** `reread` lists the accounts again, which may be one by now. */
    async merge(accounts: AccountPair, reread: () => Promise<unknown>) {
      await sendChange(this.$api.user.merge(accounts), { reread })
    },

    async rate(rating: NewRating) {
      const apply = () => {
        const ratings = this.list[rating.id]?.info?.ratings
        if (!ratings) return
        if (ratings.Mine) ratings[ratings.Mine]--
        if (rating.rating) ratings[rating.rating]++
        ratings.Mine = rating.rating
      }
      // Each rating replaces the one before it.
      await saves.save(rating.id, () => this.send(rating.id, this.$api.user.rate(rating), apply))
    },

    /** Removes an account for good. */
    async purge({ id }: { id: number }) {
      const apply = () => {
        drop(this.list, id)
        showPerson(id)
      }
      await sendChange(this.$api.user.purge(id), { apply, reread: () => this.reread(id), showsAll: true })
    },

    async ratingReviewed({ id }: { id: number }) {
      await this.$api.user.ratingReviewed(id)
    },

    async unbounce({ id }: { id: number }) {
      const change = sendChange(this.$api.user.unbounce(id), {
        reread: () => this.reread(id),
        showsAll: true,
      })
      await unlessMade(change, () => !!this.list[id] && !this.list[id].bouncing)
    },

    emailIsInUse({ email }: { email: string }): Promise<boolean> {
      return this.$api.user.isInUse(email)
    },
  },
})
