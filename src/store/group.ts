import { defineStore } from 'pinia'
import { isRefusal } from '@/api/errors'
import type { GroupChanges, GroupListQuery, GroupQuery, NewGroup } from '@/api/GroupAPI'
import type { Group, GroupSettings } from '@/records/group'
import { addFields, beginRequest, change, keep, type Cache } from './helpers/cache'
import { newest } from './helpers/newest'
import { SaveQueue } from './helpers/SaveQueue'
import { sendChange } from './helpers/sendChange'
import { findAdded, sendNew } from './helpers/sendNew'
import { useMembershipsStore } from './memberships'

/** The pages that remember which group was last chosen there. */
export type GroupPage =
  | 'communityevents'
  | 'volunteerings'
  | 'stories'
  | 'tendrix/messages/pending'
  | 'tendrix/messages/approved'
  | 'tendrix/messages/edits'
  | 'tendrix/members/approved'
  | 'tendrix/members/feedback'
  | 'tendrix/members/microvolunteering'

/** The selectors outside such pages that remember it too. */
export type GroupSelector = 'editevent' | 'editopportunity' | 'unsubscribe' | 'contactmods'

type RememberKey = GroupPage | GroupSelector

interface GroupState {
  list: Cache<Group>
  /** Whether `list` holds every community of the network. */
  listed: boolean
  rememberedGroups: Partial<Record<RememberKey, number>>
}

const saves = new SaveQueue()

export const useGroupStore = defineStore('group', {
  state: (): GroupState => ({ list: {}, listed: false, rememberedGroups: {} }),

  saved: ({ list, rememberedGroups }) => ({ list: newest(list), rememberedGroups }),

  getters: {
    /** Finds a group by its id, also as text, or by its short name. */
    get:
      (state) =>
      (id: number | string | undefined): Group | undefined => {
        if (id === undefined) return undefined
        if (/^\d+$/.test(String(id))) return state.list[Number(id)]
        const name = String(id).toLowerCase()
        return Object.values(state.list).find((group) => group.nameshort?.toLowerCase() === name)
      },

    remembered: (state) => (key: RememberKey) => state.rememberedGroups[key],
  },

  actions: {
    // A record holds what it was asked for, and the list of all groups brings thin ones. What an earlier
    // fetch has brought stays.
    async fetch(query: GroupQuery): Promise<Group> {
      const began = beginRequest()
      const group = await this.$api.group.fetch(query)
      return keep(this.list, [group], began, addFields)[0]!
    },

    async fetchList(query: GroupListQuery) {
      const began = beginRequest()
      const groups = await this.$api.group.list(query)
      keep(this.list, groups, began, addFields)
      this.listed = true
      return groups
    },

    async update(changes: GroupChanges) {
      await saves.save(changes.id, () => this.patch(changes))
    },

    /** Changes some of a group's settings. They are sent whole, so they are read first: others change them too. */
    async updateSettings(id: number, change: (current: GroupSettings) => Partial<GroupSettings>) {
      await saves.save(id, async () => {
        const current = (await this.$api.group.fetch({ id })).settings ?? {}
        await this.patch({ id, settings: { ...current, ...change(current) } })
      })
    },

    async patch(changes: GroupChanges) {
      const { id } = changes
      const { profile, ...accepted } = changes
      await sendChange(this.$api.group.patch(changes), {
        // A picture is sent as an id. Only the server knows its address.
        apply: profile ? undefined : () => this.keepChanges(id, accepted),
        reread: () => this.reread(id),
      })
    },

    keepChanges(id: number, accepted: Partial<Group>) {
      change(this.list, id, accepted)
      useMembershipsStore().keepGroupChanges(id, accepted)
    },

    add(group: NewGroup): Promise<number> {
      const { nameshort } = group
      const reread = async () => {
        await this.fetch({ id: nameshort }).catch((error) => {
          if (!isRefusal(error)) throw error
        })
      }
      return sendNew(group, () => this.$api.group.add(group), {
        reread,
        find: findAdded(
          () => Object.values(this.list),
          (found) => found.nameshort === nameshort,
        ),
        kind: 'group',
      })
    },

    async removeFacebook({ uid, groupid }: { uid: number; groupid: number }) {
      await sendChange(this.$api.group.removeFacebook(groupid, uid), {
        apply: () => {
          const facebook = this.list[groupid]?.facebook
          if (facebook) this.keepChanges(groupid, { facebook: facebook.filter((page) => page.uid !== uid) })
        },
        reread: () => this.reread(groupid),
      })
    },

    async confirmAffiliation({ id }: { id: number }) {
      await this.update({ id, affiliationconfirmed: new Date().toISOString() })
    },

    reread(id: number) {
      return this.fetch({ id, polygon: true })
    },

    remember({ id, val }: { id: RememberKey; val: number }) {
      this.rememberedGroups[id] = val
    },

    forget({ id }: { id: RememberKey }) {
      delete this.rememberedGroups[id]
    },
  },
})
