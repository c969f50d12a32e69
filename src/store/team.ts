import { defineStore } from 'pinia'
import type { TeamQuery } from '@/api/TeamAPI'
import type { Team } from '@/records/team'
import { refreshAfterChange, RequestCounter } from './cache'
import { LatestRequest } from './LatestRequest'

interface TeamState {
  list: Team[]
  /** The team that was last fetched by itself. */
  current: Team | null
}

/** Somebody's place in a team. */
interface Place {
  id: number
  userid: number
}

const fetches = new LatestRequest()
const choices = new RequestCounter()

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
      choices.next()
      await fetches.run(this.$api.team.fetch(query), ([team = null]) => {
        this.current = team
      })
    },

    add(place: Place) {
      return this.change('add', place)
    },

    remove(place: Place) {
      return this.change('remove', place)
    },

    async change(action: 'add' | 'remove', { id, userid }: Place) {
      const choice = choices.now()
      await this.$api.team[action](id, userid)
      if (action === 'remove' && this.current?.id === id) {
        this.current.members = this.current.members?.filter((member) => member.id !== userid)
      }
      // Unless another team was chosen meanwhile.
      if (!choices.isStale(choice)) await refreshAfterChange(this.fetch({ id }))
    },
  },
})
