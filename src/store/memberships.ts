/*
 * Sends joining, leaving and settings changes to the server, and shows their result in the groups
 * that the auth store holds, since this store has no state of its own. Each change goes through
 * `sendChange` with an `apply` that edits those groups and a `reread` that reads them again.
 */
import { defineStore } from 'pinia'
import type { MailSettings, MembershipKey } from '@/api/MembershipsAPI'
import type { Group, MyGroup, MySettings } from '@/records/group'
import { ownChanges, useAuthStore } from './auth'
import { sendChange } from './helpers/sendChange'
import { unlessMade } from './helpers/unlessMade'

/** Changes to one's own memberships, which `auth` holds. */
export const useMembershipsStore = defineStore('memberships', {
  getters: { auth: () => useAuthStore() },

  actions: {
    /** The group's record, if it is known, shows the membership even when the refresh after it fails. */
    async joinGroup(place: MembershipKey, group?: Group) {
      // The check keeps a group from being listed twice when it is already among the memberships
      // by the time this runs.
      const add = () => {
        if (group && !this.auth.member(group.id))
          this.setGroups([...this.auth.groups, { ...group, role: 'Member' }])
      }
      // Without `group` there is nothing to add, so `apply` is undefined and only the reread can
      // show the membership.
      const joining = sendChange(this.$api.memberships.joinGroup(place), {
        apply: group && add,
        reread: () => this.auth.reread('groups'),
      })
      // When the request fails though the membership is there, the join counts as made.
      await unlessMade(joining, () => !!this.auth.member(place.groupid))
    },

    async leaveGroup(place: MembershipKey) {
      const leaving = sendChange(this.$api.memberships.leaveGroup(place), {
        apply: () => this.setGroups(this.auth.groups.filter(({ id }) => id !== place.groupid)),
        reread: () => this.auth.reread('groups'),
        showsAll: true,
      })
      await unlessMade(leaving, () => !this.auth.member(place.groupid))
    },

    setGroups(groups: MyGroup[]) {
      ownChanges.noteChange()
      this.auth.keepParts({ groups })
    },

    /** Changes one's settings in a group. Those of moderators are sent whole, so they are read first. */
    async setGroup({ settings, ...changes }: MembershipKey & MailSettings & { settings?: MySettings }) {
      // `changes` keeps both ids for the request; `mails` lacks them, so they don't end up in
      // `mysettings`.
      const { userid, groupid, ...mails } = changes
      // A function, because the groups may be replaced while a request is awaited; each use looks
      // the membership up anew.
      const own = () => this.auth.groups.find(({ id }) => id === groupid)
      await ownChanges.save(userid, async () => {
        if (settings) await this.auth.fetchUser({ components: ['groups'] })
        // Held `{ a: 1, b: 2 }` with a change `{ b: 3 }` goes out as `{ a: 1, b: 3 }`. Without
        // `settings` this is undefined and adds nothing to the request.
        const whole = settings && { settings: { ...own()?.mysettings, ...settings } }
        await sendChange(this.$api.memberships.update({ ...changes, ...whole }), {
          apply: () => {
            const membership = own()
            if (!membership) return
            membership.mysettings = { ...membership.mysettings, ...settings, ...mails }
            // Settings without a `configid` leave the membership's own as it was.
            membership.configid = membership.mysettings.configid ?? membership.configid
          },
          reread: () => this.auth.reread('groups'),
          showsAll: true,
        })
      })
    },

    /** One's memberships hold a copy of each group's own fields. */
    keepGroupChanges(groupid: number, changes: Partial<Group>) {
      const membership = this.auth.groups.find(({ id }) => id === groupid)
      if (!membership) return
      Object.assign(membership, changes)
      ownChanges.noteChange()
    },
  },
})
