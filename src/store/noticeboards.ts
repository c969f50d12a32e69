import { defineStore } from 'pinia'
import type { NoticeboardAction, NoticeboardChanges } from '@/api/NoticeboardAPI'
import type { Noticeboard } from '@/records/noticeboard'
import { addFields, beginRequest, change, keep, keepOnly, type Cache } from './cache'
import { sendChange } from './sendChange'

export const useNoticeboardsStore = defineStore('noticeboards', {
  state: () => ({ list: {} as Cache<Noticeboard> }),

  saved: () => ({}),

  getters: {
    /** Finds a noticeboard by its id, also as text. */
    get: (state) => (id: number | string) => state.list[Number(id)] as Noticeboard | undefined,
  },

  actions: {
    /** Fetches one noticeboard, or without an id all of them, but no more than where they are. */
    async fetch(query?: { id?: number | string }) {
      const began = beginRequest()
      const noticeboards = await this.$api.noticeboard.fetch(query)
      const put = query?.id ? keep : keepOnly
      put(this.list, noticeboards, began, addFields)
    },

    clear() {
      this.list = {}
    },

    /** Resolves to the new noticeboard's id. */
    add({ lat, lng }: { lat: number; lng: number }) {
      return this.$api.noticeboard.add({ lat, lng })
    },

    async edit(changes: NoticeboardChanges) {
      const apply = () => change(this.list, changes.id, changes)
      await sendChange(this.$api.noticeboard.save(changes), {
        apply,
        reread: () => this.fetch({ id: changes.id }),
      })
    },

    /** Somebody has put up a poster. */
    refresh({ id }: { id: number }) {
      return this.act({ id, action: 'Refresh' })
    },

    /** Somebody else should be asked. */
    decline({ id }: { id: number }) {
      return this.act({ id, action: 'Decline' })
    },

    inactive({ id }: { id: number }) {
      return this.act({ id, action: 'Inactive' })
    },

    comments({ id, comments }: { id: number; comments: string | null }) {
      return this.act({ id, action: 'Comments', comments })
    },

    async act(action: NoticeboardAction) {
      await sendChange(this.$api.noticeboard.action(action), { reread: () => this.fetch({ id: action.id }) })
    },
  },
})
