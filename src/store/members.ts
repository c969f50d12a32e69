import { defineStore } from 'pinia'
import type { FeedbackQuery, MemberListQuery, MembershipChanges, MembershipKey } from '@/api/MembershipsAPI'
import type { Accounts } from '@/api/MergeAPI'
import type { Page, StandardReply } from '@/records/common'
import type { Feedback, Member, Membership, ModeratedUser, Rating } from '@/records/member'
import { timeOf } from '@/utils/compareTimes'
import { pick } from '@/utils/pick'
import { beginRequest, change, drop, keep, pageOf, type Cache } from './helpers/cache'
import { findMail } from './helpers/findMail'
import { followPeople } from './helpers/people'
import { sendChange } from './helpers/sendChange'
import { sendNew } from './helpers/sendNew'
import { unlessMade } from './helpers/unlessMade'
import { useUserStore } from './user'

interface MembersState {
  list: Cache<Member>
  /** An index by user id, for look-ups without searching the list. */
  entries: Record<number, number>
  feedback: Cache<Feedback>
  /** Memberships that were ended on this device, such as `{ '5/12': 'removed' }` for user 5 in group 12. */
  ended: Record<string, 'removed' | 'banned'>
}

/** The standard messages' dialog knows a member by `id`. */
type Letter = { id: number; groupid: number } & StandardReply

// The collections use the same ids for different entries, so only the one asked for last may fill the cache.
let latest: MemberListQuery | undefined

const keyOf = ({ userid, groupid }: MembershipKey) => `${userid}/${groupid}`

const membershipKeysOf = ({ userid, memberof }: Member) =>
  memberof?.map(({ id }) => keyOf({ userid, groupid: id })) ?? []

const entriesOf = (list: Cache<Member>, userid: number) =>
  Object.values(list).filter((entry) => entry.userid === userid)

const entriesAt = (list: Cache<Member>, { userid, groupid }: MembershipKey) =>
  entriesOf(list, userid).filter((entry) => entry.groupid === groupid)

/** Changes a person in every entry of the list, also where they are the second account of a pair. */
function changePerson(list: Cache<Member>, userid: number, changesFor: (entry: Member) => Partial<Member>) {
  for (const entry of Object.values(list)) {
    const { id, relatedto } = entry
    if (entry.userid === userid) change(list, id, changesFor(entry))
    if (relatedto?.userid === userid)
      change(list, id, { relatedto: { ...relatedto, ...changesFor(relatedto) } })
  }
}

const pairsOf = (list: Cache<Member>, { user1, user2 }: Accounts) =>
  [...entriesOf(list, user1), ...entriesOf(list, user2)].filter(
    ({ relatedto }) => relatedto && [user1, user2].includes(relatedto.userid),
  )

const pickSettings = ({
  role,
  ourpostingstatus,
  emailfrequency,
  eventsallowed,
  volunteeringallowed,
}: Membership) => ({
  ...{ role, ourpostingstatus, emailfrequency },
  ...{ eventsallowed, volunteeringallowed },
})

/** Somebody's memberships in their old order. Those that were ended on this device stay, so that no button moves. */
const inOldPlaces = (before: Membership[] = [], now: Membership[], isEnded: (one: Membership) => boolean) => [
  ...before.flatMap((one) => now.find(({ id }) => id === one.id) ?? (isEnded(one) ? one : [])),
  ...now.filter(({ id }) => !before.some((one) => one.id === id)),
]

/** A list that is read again may have so many new entries in front. */
const MORE_ENTRIES = 20
const BANNED = 5
const MANY = 1000

export const useMembersStore = defineStore('members', {
  state: (): MembersState => ({ list: {}, entries: {}, feedback: {}, ended: {} }),

  getters: {
    get: (state) => (id: number) => state.list[id],

    howEnded: (state) => (place: MembershipKey) => state.ended[keyOf(place)],

    /** Somebody's entry on any group. */
    getByUserId:
      (state) =>
      (userid: number): Member | undefined => {
        const entry = state.entries[userid]
        return entry === undefined ? undefined : state.list[entry]
      },

    getFeedback: (state) => (id: number) => state.feedback[id],
  },

  actions: {
    async fetchMembers(query: MemberListQuery): Promise<Page<Member>> {
      const began = beginRequest()
      const endedBefore = new Set(Object.keys(this.ended))
      latest = query
      const { members, context } = await this.$api.memberships.fetchMembers(query)
      const page = pageOf(members, context, query.context)
      if (query.collection !== latest?.collection) return page
      // An entry for review is about all of somebody's communities, so it stays when they leave one.
      if (query.collection === 'Spam') for (const entry of page.records) delete entry.groupid
      const present = keep(this.list, page.records, began)
      for (const { id, userid } of present) this.entries[userid] = id
      // Somebody who was removed may have joined again.
      for (const key of present.flatMap(membershipKeysOf)) if (endedBefore.has(key)) delete this.ended[key]
      return { ...page, records: present }
    },

    /** The thumbs that members gave each other come along with a page. */
    async fetchFeedback(query: FeedbackQuery): Promise<Page<Feedback> & { ratings: Rating[] }> {
      const began = beginRequest()
      const { members, context, ratings } = await this.$api.memberships.fetchFeedback(query)
      const page = pageOf(members, context, query.context)
      keep(this.feedback, page.records, began)
      return { ...page, ratings: ratings ?? [] }
    },

    async update(changes: MembershipKey & MembershipChanges) {
      const { userid, groupid, action, settings, ...visible } = changes
      await useUserStore().send(userid, this.$api.memberships.update(changes), () => {
        for (const { id } of entriesAt(this.list, { userid, groupid })) change(this.list, id, visible)
      })
    },

    // A queue isn't fetched again after a decision: its card goes when the entry leaves the cache.
    async remove({ userid, groupid }: MembershipKey) {
      const place = { userid, groupid }
      await useUserStore().send(userid, this.$api.memberships.leaveGroup(place), () =>
        this.end(place, 'removed'),
      )
    },

    async ban({ userid, groupid }: MembershipKey) {
      const place = { userid, groupid }
      const end = () => this.end(place, 'banned')
      const ban = useUserStore().send(userid, this.$api.memberships.ban(place), end)
      await unlessMade(ban, async (lost) => lost && !!(await this.findBan(place)) && (end(), true))
    },

    /** Somebody who never joined has no membership to show it, so the list of the banned is searched. */
    async findBan({ userid, groupid }: MembershipKey) {
      const query = { collection: 'Approved', filter: BANNED, groupid, limit: MANY } as const
      const { members } = await this.$api.memberships.fetchMembers(query)
      const ban = members.find((entry) => entry.userid === userid)
      for (const { id, bandate } of entriesAt(this.list, { userid, groupid }))
        if (ban && bandate) change(this.list, id, pick(ban, ['bandate', 'bannedby']))
      return ban
    },

    end(place: MembershipKey, how: 'removed' | 'banned') {
      this.ended[keyOf(place)] = how
      this.drop(entriesAt(this.list, place))
      useUserStore().dropMembership(place)
    },

    async unban({ userid, groupid }: MembershipKey) {
      const entries = entriesAt(this.list, { userid, groupid })
      const apply = () => {
        this.ended[keyOf({ userid, groupid })] = 'removed'
        for (const { id } of entries) change(this.list, id, { banned: false, bandate: null, bannedby: null })
      }
      // Only the list tells whether somebody is still banned.
      const reread = () => this.rereadList(entries)
      await sendChange(this.$api.memberships.unban({ userid, groupid }), { apply, reread, showsAll: true })
    },

    async release({ userid, groupid }: MembershipKey) {
      const apply = () => this.keepHolder(userid, null)
      await useUserStore().send(userid, this.$api.memberships.release({ userid, groupid }), apply)
    },

    keepHolder(userid: number, heldby: Member['heldby']) {
      changePerson(this.list, userid, () => ({ heldby }))
    },

    async delete({ id, groupid, ...reply }: Letter) {
      const place = { userid: id, groupid }
      await useUserStore().send(id, this.$api.memberships.delete(place, reply), () =>
        this.end(place, 'removed'),
      )
    },

    /** Lets somebody in who has asked to join. */
    async approve({ id, groupid }: { id: number; groupid: number }) {
      const place = { userid: id, groupid }
      const request = this.$api.memberships.update({ ...place, action: 'Approve' })
      await useUserStore().send(id, request, () => this.drop(entriesAt(this.list, place)))
    },

    async reply({ id, groupid, ...reply }: Letter) {
      const place = { userid: id, groupid }
      await sendNew<unknown>({ ...place, ...reply }, () => this.$api.memberships.reply(place, reply), {
        apply: () => {},
        // A mail that was sent shows in the count of the member's ModMails.
        reread: () => useUserStore().reread(id),
        find: findMail(this.$api, place, reply),
        kind: `mail to ${keyOf(place)}`,
      })
    },

    async spamignore({ userid, groupid }: MembershipKey) {
      const request = this.$api.memberships.update({ userid, groupid, action: 'SpamIgnore' })
      await useUserStore().send(userid, request, () => {
        for (const membership of entriesOf(this.list, userid).flatMap(({ memberof }) => memberof ?? [])) {
          if (membership.id !== groupid) continue
          // A review counts only if it is later than its request, also when this device's clock is slow.
          const requested = timeOf(membership.reviewrequestedat)
          membership.reviewedat = new Date(Math.max(Date.now(), requested + 1)).toISOString()
        }
      })
    },

    async add({ userid, groupid }: MembershipKey) {
      const users = useUserStore()
      const apply = () => delete this.ended[keyOf({ userid, groupid })]
      const joining = users.send(userid, this.$api.memberships.joinGroup({ userid, groupid }), apply)
      await unlessMade(joining, () => !!users.get(userid)?.memberof?.some(({ id }) => id === groupid))
    },

    async happinessReviewed(seen: MembershipKey & { happinessid: number }) {
      await this.$api.memberships.happinessReviewed(seen)
      change(this.feedback, seen.happinessid, { reviewed: true })
    },

    async askMerge(accounts: Accounts) {
      await this.decidePair(accounts, this.$api.merge.ask(accounts))
    },

    async ignoreMerge(accounts: Accounts) {
      await this.decidePair(accounts, this.$api.merge.ignore(accounts))
    },

    async decidePair(accounts: Accounts, decision: Promise<unknown>) {
      const apply = () => this.drop(pairsOf(this.list, accounts))
      const reread = () => this.rereadList(Object.values(this.list).filter(({ relatedto }) => relatedto))
      await sendChange(decision, { apply, reread, showsAll: true })
    },

    /** Reads the list on show again, and drops those of some entries that are no longer in it. */
    async rereadList(entries: Member[]) {
      if (!latest) return
      const query = { ...latest, context: null, limit: Object.keys(this.list).length + MORE_ENTRIES }
      const listed = new Set((await this.fetchMembers(query)).records.map(({ id }) => id))
      this.drop(entries.filter(({ id }) => !listed.has(id)))
    },

    /** Takes over what is known of a person, so that all their entries agree. */
    updatePerson(userid: number, person?: ModeratedUser) {
      const entries = entriesOf(this.list, userid)
      if (!person) return this.drop(entries)
      const { comments, modmails, memberof, spammer, trustlevel } = person
      const isEnded = ({ id }: { id: number }) => !!this.ended[keyOf({ userid, groupid: id })]
      changePerson(this.list, userid, (entry) => ({
        ...{ comments, modmails, spammer, trustlevel },
        ...(memberof && { memberof: inOldPlaces(entry.memberof, memberof, isEnded) }),
      }))
      if (!memberof) return
      for (const entry of entries) {
        const membership = memberof.find(({ id }) => id === entry.groupid)
        if (membership) change(this.list, entry.id, pickSettings(membership))
        else if (entry.groupid && !entry.bandate && !entry.banned && !isEnded({ id: entry.groupid }))
          this.drop([entry])
      }
    },

    drop(gone: Member[]) {
      for (const { id, userid } of gone) {
        drop(this.list, id)
        const [other] = entriesOf(this.list, userid)
        if (other) this.entries[userid] = other.id
        else delete this.entries[userid]
      }
    },
  },
})

followPeople((id, person) => useMembersStore().updatePerson(id, person))
