import { defineStore } from 'pinia'
import { happenings } from './happenings'

const common = happenings((api) => api.volunteering)

export const useVolunteeropsStore = defineStore('volunteerops', {
  ...common,

  actions: {
    ...common.actions,

    async renew({ id }: { id: number }) {
      await this.$api.volunteering.renew(id)
      this.markExpired(id, false)
      await this.refresh(id)
    },

    async expire({ id }: { id: number }) {
      await this.$api.volunteering.expire(id)
      this.markExpired(id, true)
      await this.refresh(id)
    },

    markExpired(id: number, expired: boolean) {
      if (this.list[id]) this.list[id].expired = expired
    },
  },
})
