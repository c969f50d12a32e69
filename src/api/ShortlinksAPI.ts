import type { Shortlink } from '@/records/shortlink'
import { BaseAPI } from './BaseAPI'
import { recordsOf } from './payload'

/** One link with its history, a group's, or all of them. */
export interface ShortlinkQuery {
  id?: number | string
  groupid?: number
}

export class ShortlinksAPI extends BaseAPI {
  async fetch(query?: ShortlinkQuery) {
    return recordsOf<Shortlink>(await this.$get('/shortlink', query), 'shortlink')
  }

  async add(shortlink: { groupid: number; name: string }) {
    return (await this.$postOnce<{ id: number }>('/shortlink', shortlink)).id
  }
}
