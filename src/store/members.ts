import { defineStore } from 'pinia'
import type { MemberListQuery, MembershipChanges, MembershipKey } from '@/api/MembershipsAPI'
import type { Accounts } from '@/api/MergeAPI'
import type { Page, StandardReply } from '@/records/common'
import type { Member, Membership, ModeratedUser } from '@/records/member'
import { timeOf } from '@/utils/compareTimes'
import { pick } from '@/utils/pick'
import { beginRequest, drop, keep, pageOf } from './helpers/cache'
import { findMail } from './helpers/findMail'
import {
  allEntries,
  BANNED,
  changeEntries,
  changePerson,
  dropEntries,
  isAt,
  isOf,
  isPairOf,
  listOf,
  type MemberLists,
} from './helpers/memberLists'
import { followPeople } from './helpers/people'
import { sendChange } from './helpers/sendChange'
import { sendNew } from './helpers/sendNew'
import { unlessMade } from './helpers/unlessMade'
import { useUserStore } from './user'

interface MembersState {
  lists: MemberLists
  /** Memberships that were ended on this device, such as `{ '5/12': 'removed' }` for user 5 in group 12. */
  ended: Record<string, 'removed' | 'banned'>
}

/** The standard messages' dialog knows a member by `id`. */
type Letter = { id: number; groupid: number } & StandardReply

/** Whichever list it was for. */
let lastQuery: MemberListQuery | undefined

const keyOf = ({ userid, groupid }: MembershipKey) => `${userid}/${groupid}`

const membershipKeysOf = ({ userid, memberof }: Member) =>
  memberof?.map(({ id }) => keyOf({ userid, groupid: id })) ?? []

const pickSettings = ({
  role,
  ourpostingstatus,
  emailfrequency,
  eventsallowed,
  volunteeringallowed,
}: Membership) => ({
  role,
  ourpostingstatus,
  emailfrequency,
  eventsallowed,
  volunteeringallowed,
})

/** Somebody's memberships in their old order. Those that were ended on this device stay, so that no button moves. */
const inOldPlaces = (before: Membership[] = [], now: Membership[], isEnded: (one: Membership) => boolean) => [
  ...before.flatMap((one) => now.find(({ id }) => id === one.id) ?? (isEnded(one) ? one : [])),
  ...now.filter(({ id }) => !before.some((one) => one.id === id)),
]

/** A list that is read again may have so many new entries in front. */
const MORE_ENTRIES = 20
const MANY = 1000

export const useMembersStore = defineStore('members', {
  state: (): MembersState => ({ lists: { Approved: {}, Banned: {}, Spam: {}, Related: {} }, ended: {} }),

  getters: {
    /** An entry of the kind of list that a query asks for. */
    get: (state) => (query: MemberListQuery, id: number) => listOf(state.lists, query)[id],

    howEnded: (state) => (place: MembershipKey) => state.ended[keyOf(place)],

    /** One entry for each person, for look-ups without searching the lists. */
    people: (state) => new Map(allEntries(state.lists).map((entry) => [entry.userid, entry])),

    /** Somebody's entry in any list. */
    getByUserId(): (userid: number) => Member | undefined {
      return (userid) => this.people.get(userid)
    },
  },

  actions: {
    async fetchMembers(query: MemberListQuery): Promise<Page<Member>> {
      const began = beginRequest()
      const endedBefore = new Set(Object.keys(this.ended))
      lastQuery = query
      const { members, context } = await this.$api.memberships.fetchMembers(query)
      const page = pageOf(members, context, query.context)
      // An entry for review is about all of somebody's communities. It stays when they leave one, or are reviewed for it.
      if (query.collection === 'Spam')
        for (const entry of page.records) Object.assign(entry, { id: entry.userid, groupid: undefined })
      const present = keep(listOf(this.lists, query), page.records, began)
      // Somebody who was removed may have joined again.
      for (const key of present.flatMap(membershipKeysOf)) if (endedBefore.has(key)) delete this.ended[key]
      return { ...page, records: present }
    },

    async update(changes: MembershipKey & MembershipChanges) {
      const { userid, groupid, action, settings, ...visible } = changes
      await useUserStore().send(userid, this.$api.memberships.update(changes), () => {
        changeEntries(this.lists, isAt({ userid, groupid }), () => visible)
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
      const ban = members.find(isOf(userid))
      const isBanned = (entry: Member) => entry.bandate && isAt({ userid, groupid })(entry)
      if (ban) changeEntries(this.lists, isBanned, () => pick(ban, ['bandate', 'bannedby']))
      return ban
    },

    end(place: MembershipKey, how: 'removed' | 'banned') {
      this.ended[keyOf(place)] = how
      dropEntries(this.lists, isAt(place))
      useUserStore().dropMembership(place)
    },

    async unban({ userid, groupid }: MembershipKey) {
      const place = { userid, groupid }
      const apply = () => {
        this.ended[keyOf(place)] = 'removed'
        changeEntries(this.lists, isAt(place), () => ({ banned: false, bandate: null, bannedby: null }))
      }
      // Only the list tells whether somebody is still banned.
      const reread = () => this.rereadLastList(isAt(place))
      await sendChange(this.$api.memberships.unban(place), { apply, reread, showsAll: true })
    },

    async release({ userid, groupid }: MembershipKey) {
      const apply = () => this.keepHolder(userid, null)
      await useUserStore().send(userid, this.$api.memberships.release({ userid, groupid }), apply)
    },

    keepHolder(userid: number, heldby: Member['heldby']) {
      changePerson(this.lists, userid, () => ({ heldby }))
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
      await useUserStore().send(id, request, () => dropEntries(this.lists, isAt(place)))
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
        const entries = allEntries(this.lists).filter(isOf(userid))
        for (const membership of entries.flatMap(({ memberof }) => memberof ?? [])) {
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

    async askMerge(accounts: Accounts) {
      await this.decidePair(accounts, this.$api.merge.ask(accounts))
    },

    async ignoreMerge(accounts: Accounts) {
      await this.decidePair(accounts, this.$api.merge.ignore(accounts))
    },

    async decidePair(accounts: Accounts, decision: Promise<unknown>) {
      const apply = () => dropEntries(this.lists, isPairOf(accounts))
      const reread = () => this.rereadLastList(({ relatedto }) => relatedto)
      await sendChange(decision, { apply, reread, showsAll: true })
    },

    /** Reads the list that was fetched last again. Entries that may have left it go if they are no longer listed. */
    async rereadLastList(mayHaveLeft: (entry: Member) => unknown = () => false): Promise<Member[]> {
      if (!lastQuery) return []
      const list = listOf(this.lists, lastQuery)
      const before = Object.values(list)
      const query = { ...lastQuery, context: null, limit: before.length + MORE_ENTRIES }
      const { records } = await this.fetchMembers(query)
      const listed = new Set(records.map(({ id }) => id))
      for (const entry of before) if (mayHaveLeft(entry) && !listed.has(entry.id)) drop(list, entry.id)
      return records
    },

    /** Takes over what is known of a person, so that all their entries agree. */
    updatePerson(userid: number, person?: ModeratedUser) {
      if (!person) return dropEntries(this.lists, isOf(userid))
      const { comments, modmails, memberof, spammer, trustlevel } = person
      const isEnded = ({ id }: { id: number }) => !!this.ended[keyOf({ userid, groupid: id })]
      changePerson(this.lists, userid, (entry) => ({
        comments,
        modmails,
        spammer,
        trustlevel,
        ...(memberof && { memberof: inOldPlaces(entry.memberof, memberof, isEnded) }),
      }))
      if (!memberof) return
      const membershipOf = ({ groupid }: Member) => memberof.find(({ id }) => id === groupid)
      const hasLeft = (entry: Member) =>
        entry.groupid &&
        !membershipOf(entry) &&
        !entry.banned &&
        !entry.bandate &&
        !isEnded({ id: entry.groupid })
      dropEntries(this.lists, (entry) => entry.userid === userid && hasLeft(entry))
      changeEntries(this.lists, isOf(userid), (entry) => {
        const membership = membershipOf(entry)
        return membership ? pickSettings(membership) : {}
      })
    },
  },
})

followPeople((id, person) => useMembersStore().updatePerson(id, person))
