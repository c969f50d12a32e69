import { defineStore } from 'pinia'
import type { FeedbackQuery, MemberListQuery, MembershipChanges, Place } from '@/api/MembershipsAPI'
import type { Accounts } from '@/api/MergeAPI'
import type { Page, StandardReply } from '@/records/common'
import type { Feedback, Member, ModeratedUser, Rating } from '@/records/member'
import { StaleIds, keep, pageOf, type Cache } from './cache'

interface MembersState {
  list: Cache<Member>
  /** An index by user id, for look-ups without searching the list. */
  entries: Record<number, number>
  feedback: Cache<Feedback>
  /** The memberships that were ended from here. The records of their people don't say so. */
  ended: Record<string, 'removed' | 'banned'>
}

/** The standard messages' dialog knows a member by `id`. */
type Letter = { id: number; groupid: number } & StandardReply

const staleIds = new StaleIds()
// The collections use the same ids for different entries, so only the one asked for last may fill the cache.
let latestCollection: MemberListQuery['collection']

const keyOf = ({ userid, groupid }: Place) => `${userid}/${groupid}`

const membershipKeysOf = ({ userid, memberof }: Member) =>
  memberof?.map(({ id }) => keyOf({ userid, groupid: id })) ?? []

const entriesOf = (list: Cache<Member>, userid: number) =>
  Object.values(list).filter((entry) => entry.userid === userid)

/** Somebody's entries, including those in which they are the second account of a pair. */
const recordsOf = (list: Cache<Member>, userid: number) =>
  Object.values(list)
    .flatMap((entry) => [entry, entry.relatedto ?? []].flat())
    .filter((entry) => entry.userid === userid)

const pairsOf = (list: Cache<Member>, { user1, user2 }: Accounts) =>
  [...entriesOf(list, user1), ...entriesOf(list, user2)].filter(
    ({ relatedto }) => relatedto && [user1, user2].includes(relatedto.userid),
  )

export const useMembersStore = defineStore('members', {
  state: (): MembersState => ({ list: {}, entries: {}, feedback: {}, ended: {} }),

  // A list is fetched anew each time its page opens.
  saved: () => ({}),

  getters: {
    get:
      (state) =>
      (id: number): Member | undefined =>
        state.list[id],

    howEnded: (state) => (place: Place) => state.ended[keyOf(place)],

    /** Somebody's entry on any group. */
    getByUserId:
      (state) =>
      (userid: number): Member | undefined => {
        const entry = state.entries[userid]
        return entry === undefined ? undefined : state.list[entry]
      },

    getFeedback:
      (state) =>
      (id: number): Feedback | undefined =>
        state.feedback[id],
  },

  actions: {
    async fetchMembers(query: MemberListQuery): Promise<Page<Member>> {
      const began = staleIds.now()
      const endedBefore = new Set(Object.keys(this.ended))
      latestCollection = query.collection
      const { members, context } = await this.$api.memberships.fetchMembers(query)
      const page = pageOf(members, context, query.context)
      if (query.collection !== latestCollection) return page
      const present = staleIds.present(page.records, began)
      // An entry for review is about all of somebody's communities, so it stays when they leave one.
      if (query.collection === 'Spam') for (const entry of present) delete entry.groupid
      keep(this.list, present)
      for (const { id, userid } of present) this.entries[userid] = id
      // Somebody who was removed may have joined again.
      for (const key of present.flatMap(membershipKeysOf)) if (endedBefore.has(key)) delete this.ended[key]
      return { ...page, records: present }
    },

    /** The thumbs that members gave each other come along with a page. */
    async fetchFeedback(query: FeedbackQuery): Promise<Page<Feedback> & { ratings: Rating[] }> {
      const { members, context, ratings } = await this.$api.memberships.fetchFeedback(query)
      const page = pageOf(members, context, query.context)
      keep(this.feedback, page.records)
      return { ...page, ratings: ratings ?? [] }
    },

    async update(changes: Place & MembershipChanges) {
      await this.$api.memberships.update(changes)
      const { userid, groupid, action, settings, ...visible } = changes
      for (const entry of entriesOf(this.list, userid)) {
        if (entry.groupid === groupid) Object.assign(entry, visible)
      }
    },

    // The lists fetch nothing while their count falls, so a card goes because its entry leaves the cache.
    async remove({ userid, groupid }: Place) {
      await this.$api.memberships.leaveGroup({ userid, groupid })
      this.ended[keyOf({ userid, groupid })] = 'removed'
      this.dropFrom({ userid, groupid })
    },

    async ban({ userid, groupid }: Place) {
      await this.$api.memberships.ban({ userid, groupid })
      this.ended[keyOf({ userid, groupid })] = 'banned'
      this.dropFrom({ userid, groupid })
    },

    async unban({ userid, groupid }: Place) {
      await this.$api.memberships.unban({ userid, groupid })
      this.ended[keyOf({ userid, groupid })] = 'removed'
      for (const entry of entriesOf(this.list, userid)) {
        if (entry.groupid === groupid) Object.assign(entry, { banned: false, bandate: null, bannedby: null })
      }
    },

    async release({ userid, groupid }: Place) {
      await this.$api.memberships.release({ userid, groupid })
    },

    keepHolder(userid: number, heldby: Member['heldby']) {
      for (const entry of recordsOf(this.list, userid)) entry.heldby = heldby
    },

    async delete({ id, groupid, ...reply }: Letter) {
      await this.$api.memberships.delete({ userid: id, groupid }, reply)
      this.ended[keyOf({ userid: id, groupid })] = 'removed'
      this.dropFrom({ userid: id, groupid })
    },

    async reply({ id, groupid, ...reply }: Letter) {
      await this.$api.memberships.reply({ userid: id, groupid }, reply)
    },

    async spamignore({ userid, groupid }: Place) {
      await this.$api.memberships.update({ userid, groupid, action: 'SpamIgnore' })
      for (const membership of entriesOf(this.list, userid).flatMap(({ memberof }) => memberof ?? [])) {
        if (membership.id !== groupid) continue
        // The review follows its request, even when this device's clock is slow.
        const requested = Date.parse(membership.reviewrequestedat ?? '') || 0
        membership.reviewedat = new Date(Math.max(Date.now(), requested + 1)).toISOString()
      }
    },

    async add({ userid, groupid }: Place) {
      await this.$api.memberships.joinGroup({ userid, groupid })
      delete this.ended[keyOf({ userid, groupid })]
    },

    async happinessReviewed(seen: Place & { happinessid: number }) {
      await this.$api.memberships.happinessReviewed(seen)
      const entry = this.feedback[seen.happinessid]
      if (entry) entry.reviewed = true
    },

    async askMerge(accounts: Accounts) {
      await this.$api.merge.ask(accounts)
      this.drop(pairsOf(this.list, accounts))
    },

    async ignoreMerge(accounts: Accounts) {
      await this.$api.merge.ignore(accounts)
      this.drop(pairsOf(this.list, accounts))
    },

    /** Removes an account for good. */
    async purge({ userid }: { userid: number }) {
      await this.$api.user.purge(userid)
      this.drop(entriesOf(this.list, userid))
    },

    /** Takes over what belongs to the person rather than to a membership, so that all their entries agree. */
    updatePerson({ id, comments, modmails, memberof, spammer }: ModeratedUser) {
      for (const entry of recordsOf(this.list, id)) {
        Object.assign(entry, { comments, modmails, spammer }, memberof && { memberof })
      }
    },

    dropFrom({ userid, groupid }: Place) {
      this.drop(entriesOf(this.list, userid).filter((entry) => entry.groupid === groupid))
    },

    drop(gone: Member[]) {
      for (const { id, userid } of gone) {
        staleIds.add(id)
        delete this.list[id]
        const [other] = entriesOf(this.list, userid)
        if (other) this.entries[userid] = other.id
        else delete this.entries[userid]
      }
    },
  },
})
