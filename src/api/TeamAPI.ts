import type { Team } from '@/records/team'
import { BaseAPI } from './BaseAPI'
import { recordsOf } from './payload'

/** Either field finds one team, with its members. */
export type TeamQuery = { id: number } | { name: string }

export class TeamAPI extends BaseAPI {
  /** All teams, or the one asked for. */
  async fetch(query?: TeamQuery) {
    return recordsOf<Team>(await this.$get('/team', query), 'team')
  }

  async add(id: number, userid: number) {
    await this.$patch('/team', { id, userid, action: 'Add' })
  }

  async remove(id: number, userid: number) {
    await this.$patch('/team', { id, userid, action: 'Remove' })
  }
}
