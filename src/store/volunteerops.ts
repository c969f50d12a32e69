import { defineStore } from 'pinia'
import { happenings } from './happenings'

const common = happenings((api) => api.volunteering)

export const useVolunteeropsStore = defineStore('volunteerops', {
  ...common,

  actions: {
    ...common.actions,

    async renew({ id }: { id: number }) {
      await this.$api.volunteering.renew(id)
      await this.refresh(id)
    },

    async expire({ id }: { id: number }) {
      await this.$api.volunteering.expire(id)
      await this.refresh(id)
    },
  },
})
