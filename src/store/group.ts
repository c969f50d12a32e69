import { defineStore } from 'pinia'
import type { GroupChanges, GroupListQuery, GroupQuery, NewGroup } from '@/api/GroupAPI'
import type { Group } from '@/records/group'
import { newest } from '@/utils/newest'
import { merge, refreshAfterChange, type Cache } from './cache'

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
  rememberedGroups: Partial<Record<RememberKey, number>>
}

export const useGroupStore = defineStore('group', {
  state: (): GroupState => ({ list: {}, rememberedGroups: {} }),

  saved: (state) => ({ ...state, list: newest(state.list) }),

  getters: {
    /** Finds a group by its id, also as text, or by its short name. */
    get:
      (state) =>
      (id: number | string | undefined): Group | undefined => {
        if (id === undefined) return undefined
        if (/^\d+$/.test(String(id))) return state.list[Number(id)]
        const name = String(id).toLowerCase()
        return Object.values(state.list).find((group) => group.nameshort.toLowerCase() === name)
      },

    remembered: (state) => (key: RememberKey) => state.rememberedGroups[key],
  },

  actions: {
    // A record holds what it was asked for, and the list of all groups brings thin ones. What an earlier
    // fetch has brought stays.
    async fetch(query: GroupQuery): Promise<Group> {
      const group = await this.$api.group.fetch(query)
      merge(this.list, [group])
      return group
    },

    async fetchList(query: GroupListQuery) {
      merge(this.list, await this.$api.group.list(query))
    },

    async update(changes: GroupChanges) {
      await this.$api.group.patch(changes)
      await this.refresh(changes.id)
    },

    async add(group: NewGroup): Promise<number> {
      return this.$api.group.add(group)
    },

    async removeFacebook({ uid, groupid }: { uid: number; groupid: number }) {
      await this.$api.group.removeFacebook(groupid, uid)
      await this.refresh(groupid)
    },

    async confirmAffiliation({ id }: { id: number }) {
      await this.$api.group.patch({ id, affiliationconfirmed: new Date().toISOString() })
      await this.refresh(id)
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
