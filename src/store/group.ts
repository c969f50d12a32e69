import { defineStore } from 'pinia'
import type { GroupChanges, GroupListQuery, GroupQuery, NewGroup } from '@/api/GroupAPI'
import type { Group, GroupSettings } from '@/records/group'
import { newest } from './newest'
import { useAuthStore } from './auth'
import { merge, refreshAfterChange, type Cache } from './cache'
import { SaveQueue } from './SaveQueue'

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
      const group = await saves.fetch(() => this.$api.group.fetch(query))
      merge(this.list, [group])
      return group
    },

    async fetchList(query: GroupListQuery) {
      const groups = await saves.fetch(() => this.$api.group.list(query))
      merge(this.list, groups)
      this.listed = true
      return groups
    },

    async update(changes: GroupChanges) {
      await saves.save(changes.id, () => this.patch(changes))
      await this.refresh(changes.id)
    },

    /** Changes some of a group's settings. They are sent whole, as they stand when the earlier saves are done. */
    async updateSettings(id: number, change: (held: GroupSettings) => Partial<GroupSettings>) {
      await saves.save(id, async () => {
        const held = this.list[id]?.settings ?? (await this.fetch({ id })).settings ?? {}
        await this.patch({ id, settings: { ...held, ...change(held) } })
      })
      await this.refresh(id)
    },

    async patch(changes: GroupChanges) {
      await this.$api.group.patch(changes)
      // The picture is sent as an id. Only the server knows its address.
      const { profile, ...accepted } = changes
      const held = this.list[changes.id]
      if (held) this.list[changes.id] = { ...held, ...accepted }
      useAuthStore().keepGroupChanges(changes.id, accepted)
    },

    async add(group: NewGroup): Promise<number> {
      return this.$api.group.add(group)
    },

    async removeFacebook({ uid, groupid }: { uid: number; groupid: number }) {
      await this.$api.group.removeFacebook(groupid, uid)
      saves.noteChange()
      const held = this.list[groupid]
      if (held) this.list[groupid] = { ...held, facebook: held.facebook?.filter((page) => page.uid !== uid) }
      await this.refresh(groupid)
    },

    async confirmAffiliation({ id }: { id: number }) {
      await this.update({ id, affiliationconfirmed: new Date().toISOString() })
    },

    refresh(id: number) {
      return refreshAfterChange(this.fetch({ id, polygon: true }))
    },

    remember({ id, val }: { id: RememberKey; val: number }) {
      this.rememberedGroups[id] = val
    },

    forget({ id }: { id: RememberKey }) {
      delete this.rememberedGroups[id]
    },
  },
})
