import { defineStore } from 'pinia'
import type { TeamQuery } from '@/api/TeamAPI'
import type { Team } from '@/records/team'
import { Turns } from './cache'

interface TeamState {
  list: Team[]
  /** The team that was last fetched by itself. */
  current: Team | null
}

const choices = new Turns()

export const useTeamStore = defineStore('team', {
  state: (): TeamState => ({ list: [], current: null }),

  saved: () => ({}),

  getters: {
    get: (state) => state.current ?? undefined,
  },

  actions: {
    /** Fetches the names of all teams, or one team with its members. */
    async fetch(query?: TeamQuery) {
      if (!query) {
        this.list = await this.$api.team.fetch()
        return
      }
      const turn = choices.next()
      const [team = null] = await this.$api.team.fetch(query)
      if (!choices.isOver(turn)) this.current = team
    },

    async add({ id, userid }: { id: number; userid: number }) {
      await this.$api.team.add(id, userid)
      await this.fetch({ id })
    },

    async remove({ id, userid }: { id: number; userid: number }) {
      await this.$api.team.remove(id, userid)
      await this.fetch({ id })
    },

    clear() {
      choices.next()
      this.current = null
    },
  },
})
