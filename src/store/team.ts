import { dequal } from 'dequal/lite'
import { defineStore } from 'pinia'
import type { TeamQuery } from '@/api/TeamAPI'
import type { Team } from '@/records/team'
import { LatestRequest } from './helpers/LatestRequest'
import { sendChange } from './helpers/sendChange'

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
let chosen: TeamQuery | undefined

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
      chosen = query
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
      const team = chosen
      const drop = () => {
        if (this.current?.id !== id) return
        this.current.members = this.current.members?.filter((member) => member.id !== userid)
      }
      await sendChange(this.$api.team[action](id, userid), {
        apply: action === 'remove' ? drop : undefined,
        // Unless another team was chosen meanwhile.
        reread: async () => dequal(team, chosen) && this.fetch(team),
      })
    },
  },
})
