/*
 * Keeps the alerts by id, adding what each request brings to those already there, and saves a
 * selection of them on the device. Sending a new alert begins and, if need be, ends with reading
 * the list; `record` goes straight to the server and leaves the list alone.
 */
import { defineStore } from 'pinia'
import type { NewAlert } from '@/api/AlertAPI'
import type { Alert } from '@/records/alert'
import { addFields, beginRequest, keep, type Cache } from './helpers/cache'
import { newest } from './helpers/newest'
import { findAdded, sendNew } from './helpers/sendNew'

/** What the support team wrote to the groups' volunteers. */
export const useAlertStore = defineStore('alert', {
  state: () => ({ list: {} as Cache<Alert> }),

  saved: ({ list }) => ({ list: newest(list) }),

  getters: { get: (state) => (id: number) => state.list[id] },

  actions: {
    async fetch(query?: { id: number }) {
      const began = beginRequest()
      keep(this.list, await this.$api.alert.fetch(query), began, addFields)
    },

    async add(alert: NewAlert) {
      // An earlier one may have the same subject.
      await this.fetch()
      // Reached only if the reading above succeeded; if that fails, no alert is sent. The search
      // is built after it, when the earlier alerts are already in the list. Outer spaces don't
      // count, so "News " matches "News".
      await sendNew<unknown>(alert, () => this.$api.alert.add(alert), {
        reread: () => this.fetch(),
        find: findAdded(
          () => Object.values(this.list),
          ({ subject }) => subject.trim() === alert.subject.trim(),
        ),
        kind: 'alert',
      })
    },

    record({ id }: { id: number }) {
      return this.$api.alert.record({ id })
    },
  },
})
