/*
 * Adds renewing and expiring to the store parts that `happenings` builds for volunteering.
 */
import { defineStore } from 'pinia'
import { happenings } from './happenings'

const common = happenings((api) => api.volunteering)

/**
 * The `actions` below replace those from `common`, so they must spread the shared ones again.
 */
export const useVolunteeropsStore = defineStore('volunteerops', {
  ...common,

  actions: {
    ...common.actions,

    async renew({ id }: { id: number }) {
      await this.send(id, this.$api.volunteering.renew(id), {
        apply: () => this.change(id, { expired: false }),
      })
    },

    async expire({ id }: { id: number }) {
      await this.send(id, this.$api.volunteering.expire(id), {
        apply: () => this.change(id, { expired: true }),
      })
    },
  },
})
