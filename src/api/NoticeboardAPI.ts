/*
 * Lists, adds, changes and deletes noticeboards through `/noticeboard`. Adding takes only a
 * position and resolves to the new id, which `save` then needs together with a name.
 */
import type { Noticeboard } from '@/records/noticeboard'
import { BaseAPI } from './BaseAPI'
import { payloadOf, recordsOf } from './payload'

export interface NoticeboardChanges {
  id: number
  name: string
  description?: string | null
}

/** What somebody found or did at a noticeboard. Declining asks for somebody else to check it. */
export type NoticeboardAction =
  | { id: number; action: 'Refresh' | 'Decline' | 'Inactive' }
  | { id: number; action: 'Comments'; comments: string | null }

export class NoticeboardAPI extends BaseAPI {
  async fetch(query: { id?: number | string } = {}) {
    // Without a query the request names no id. One noticeboard or many, the result is read from
    // the same field.
    return recordsOf<Noticeboard>(await this.$get('/noticeboard', query), 'noticeboard')
  }

  async add(place: { lat: number; lng: number }) {
    return payloadOf<number>(await this.$postOnce('/noticeboard', place), 'id')
  }

  async save(changes: NoticeboardChanges) {
    await this.$patch('/noticeboard', changes)
  }

  async action(action: NoticeboardAction) {
    // The action is sent as it stands, since the union already makes `comments` go with 'Comments'
    // alone.
    await this.$postOnce('/noticeboard', action)
  }

  async del(id: number) {
    await this.$del('/noticeboard', { id })
  }
}
