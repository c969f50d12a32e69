/*
 * Keeps the list of all teams and one team with its members, and changes who belongs to that one.
 * `fetch` notes the query in `chosen` before it asks. `add` and `remove` go through `change`,
 * which compares `chosen` with what it was at the start, so that a late reread can't bring back a
 * team that the user has left.
 */
import { dequal } from 'dequal/lite'
import { defineStore } from 'pinia'
import type { TeamQuery } from '@/api/TeamAPI'
import type { Team } from '@/records/team'
import { LatestRequest } from './helpers/LatestRequest'
import { sendChange } from './helpers/sendChange'
import { unlessMade } from './helpers/unlessMade'

interface TeamState {
  teams: Team[]
  /** The team that was last fetched by itself. */
  current: Team | null
}

interface TeamMember {
  /** The team. */
  id: number
  userid: number
}

const fetches = new LatestRequest()
let chosen: TeamQuery | undefined

export const useTeamStore = defineStore('team', {
  state: (): TeamState => ({ teams: [], current: null }),

  getters: { get: (state) => state.current ?? undefined },

  actions: {
    /** Fetches the names of all teams, or one team with its members. */
    async fetch(query?: TeamQuery) {
      if (!query) {
        this.teams = await this.$api.team.fetch()
        return
      }
      chosen = query
      // An empty answer becomes null through the default, which clears `current`.
      await fetches.run(this.$api.team.fetch(query), ([team = null]) => {
        this.current = team
      })
    },

    add(member: TeamMember) {
      return this.change('add', member)
    },

    remove(member: TeamMember) {
      return this.change('remove', member)
    },

    async change(action: 'add' | 'remove', { id, userid }: TeamMember) {
      // Read before anything is awaited, since a fetch during the change may overwrite `chosen`.
      const team = chosen
      const drop = () => {
        if (this.current?.id !== id) return
        this.current.members = this.current.members?.filter((member) => member.id !== userid)
      }
      const request = sendChange(this.$api.team[action](id, userid), {
        apply: action === 'remove' ? drop : undefined,
        // Unless another team was chosen meanwhile.
        reread: async () => dequal(team, chosen) && this.fetch(team),
      })
      await unlessMade(request, () => {
        // The members of another team tell nothing about this change, so its failure is passed on.
        if (this.current?.id !== id) return false
        const isListed = !!this.current.members?.some((member) => member.id === userid)
        return isListed === (action === 'add')
      })
    },
  },
})
