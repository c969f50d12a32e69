/*
 * Lists groups, reads a single one, and changes or adds them. Reading one and listing many use
 * different paths, `/group` and `/groups`.
 */
import type { Group } from '@/records/group'
import { BaseAPI, type LogError } from './BaseAPI'
import { listOf, payloadOf } from './payload'

export interface GroupQuery {
  /** The group's id or its short name. */
  id: number | string
  polygon?: boolean
  showmods?: boolean
  sponsors?: boolean
  tnkey?: boolean
}

export interface GroupListQuery {
  grouptype: 'Trovana'
  support?: boolean
}

/** What can be changed. The picture is sent as the id of an uploaded image. */
export type GroupChanges = { id: number } & Partial<Omit<Group, 'id' | 'profile'>> & {
    /**
     * `Omit` removes the record's own `profile` first, since intersecting the two types would
     * demand a value that fits both.
     */
    profile?: number
    affiliationconfirmed?: string
  }

export interface NewGroup {
  nameshort: string
  namefull: string
  cga: string
  dpa?: string | null
  lat: number
  lng: number
}

export class GroupAPI extends BaseAPI {
  async list(query: GroupListQuery) {
    return listOf<Group>(await this.$get('/groups', query), 'groups')
  }

  /**
   * Without `logError`, undefined reaches `$get`, whose default then applies, so a refusal is
   * reported.
   */
  async fetch(query: GroupQuery, logError?: LogError) {
    return payloadOf<Group>(await this.$get('/group', query, logError), 'group')
  }

  async patch(changes: GroupChanges) {
    await this.$patch('/group', changes)
  }

  /**
   * Sent once, because a repeat could create the group twice.
   */
  async add(group: NewGroup) {
    return payloadOf<number>(await this.$postOnce('/group', group), 'id')
  }

  async removeFacebook(groupid: number, uid: number) {
    await this.$post('/group', { id: groupid, uid, action: 'RemoveFacebook' })
  }
}
