import { defineStore } from 'pinia'
import type { NoticeboardAction, NoticeboardChanges } from '@/api/NoticeboardAPI'
import type { Noticeboard } from '@/records/noticeboard'
import { getDistance, type Point } from '@/utils/areas'
import { addFields, beginRequest, change, drop, keep, keepOnly, type Cache } from './helpers/cache'
import { sendChange } from './helpers/sendChange'
import { findAdded, sendNew } from './helpers/sendNew'
import { unlessMade } from './helpers/unlessMade'

/** Within this distance, two noticeboards without a name are one. */
export const SAME_SPOT_METRES = 10

export const useNoticeboardsStore = defineStore('noticeboards', {
  state: () => ({ list: {} as Cache<Noticeboard> }),

  getters: {
    /** Finds a noticeboard by its id, also as text. */
    get: (state) => (id: number | string) => state.list[Number(id)],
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

    /** Resolves to the new noticeboard's id. It has no name yet. */
    add({ lat, lng }: Point): Promise<number> {
      const isHere = (found: Noticeboard) =>
        !found.name && getDistance(found, { lat, lng }) < SAME_SPOT_METRES
      return sendNew({ lat, lng }, () => this.$api.noticeboard.add({ lat, lng }), {
        reread: () => this.fetch(),
        showsAll: true,
        find: () => Object.values(this.list).find(isHere)?.id,
        kind: `noticeboard at ${lat}, ${lng}`,
      })
    },

    async edit(changes: NoticeboardChanges) {
      const { id, name } = changes
      const apply = () => change(this.list, id, changes)
      const edit = sendChange(this.$api.noticeboard.save(changes), {
        apply,
        reread: () => this.fetch({ id }),
      })
      await unlessMade(edit, () => this.list[id]?.name === name)
    },

    /** Deletes a noticeboard that was added but never got its name. */
    async discard({ id }: { id: number }) {
      await this.fetch({ id })
      if (this.list[id]?.name) return
      await this.$api.noticeboard.del(id)
      drop(this.list, id)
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
      const { id } = action
      await sendNew<unknown>(action, () => this.$api.noticeboard.action(action), {
        reread: () => this.fetch({ id }),
        find: findAdded(
          () => this.list[id]?.checks,
          ({ comments }) => action.action !== 'Comments' || comments === action.comments,
        ),
        kind: `${action.action} of noticeboard ${id}`,
      })
    },
  },
})
