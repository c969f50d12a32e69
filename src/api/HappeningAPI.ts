/*
 * Reads and changes events and calls for volunteers with one set of methods, which each subclass
 * points at its own resource through `name`. Small changes to an existing record go through `act`
 * as a PATCH with an `action`. Requests that create something are sent once instead, so they
 * bypass `act`.
 */
import type { Context } from '@/records/common'
import type { CommunityEvent, Edited, HappeningDate, Volunteering } from '@/records/happening'
import { BaseAPI } from './BaseAPI'
import { payloadOf, recordsOf } from './payload'

export interface HappeningQuery {
  id?: number | string
  /** Without it, those of all one's groups. */
  groupid?: number | string | null
  context?: Context | null
  limit?: number
  /** What waits for a moderator's approval. */
  pending?: true
}

/** Events and calls for volunteers are two resources that work alike. */
export abstract class HappeningAPI<Entry> extends BaseAPI {
  /**
   * Both the path and the key under which the answer's records are looked up. A subclass sets it
   * only after the base constructor has run, so it can't be read there.
   */
  protected abstract readonly name: string

  async fetch(query: HappeningQuery = {}) {
    const answer = await this.$get<{ context?: Context }>(`/${this.name}`, query)
    return { records: recordsOf<Entry>(answer, this.name), context: answer.context }
  }

  async add(happening: Edited<Entry>) {
    return payloadOf<number>(await this.$postOnce(`/${this.name}`, happening), 'id')
  }

  async save(happening: Edited<Entry>) {
    await this.$patch(`/${this.name}`, happening)
  }

  async del(id: number) {
    await this.$del(`/${this.name}`, { id })
  }

  addGroup(id: number, groupid: number) {
    return this.act('AddGroup', { id, groupid })
  }

  removeGroup(id: number, groupid: number) {
    return this.act('RemoveGroup', { id, groupid })
  }

  setPhoto(id: number, photoid: number) {
    return this.act('SetPhoto', { id, photoid })
  }

  /**
   * Bypasses `act`, whose request may be repeated: a second AddDate could add the same date again.
   */
  async addDate(id: number, { start, end }: HappeningDate) {
    await this.$patchOnce(`/${this.name}`, { id, start, end, action: 'AddDate' })
  }

  removeDate(id: number, dateid: number) {
    return this.act('RemoveDate', { id, dateid })
  }

  /**
   * Because `action` is spread last, an `action` among the fields can't replace it. Use this only
   * for changes that may safely arrive twice.
   */
  protected async act(action: string, fields: { id: number; [field: string]: unknown }) {
    await this.$patch(`/${this.name}`, { ...fields, action })
  }
}

export class CommunityEventAPI extends HappeningAPI<CommunityEvent> {
  protected readonly name = 'communityevent'
}

export class VolunteeringAPI extends HappeningAPI<Volunteering> {
  protected readonly name = 'volunteering'

  /** Says that volunteers are still wanted. */
  renew(id: number) {
    return this.act('Renew', { id })
  }

  expire(id: number) {
    return this.act('Expire', { id })
  }
}
