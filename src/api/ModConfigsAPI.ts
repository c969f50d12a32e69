/*
 * Reads and changes configurations through `/modconfig`, and the standard messages that belong to
 * them through `/stdmsg`. Fetches and additions unwrap one field of the answer, so callers get a
 * record or a new id, while patches and deletions resolve to nothing. The id from `addModConfig`
 * is what `addStdMsg` needs as `configid`.
 */
import type { ModConfig, StdMsg } from '@/records/modconfig'
import { BaseAPI } from './BaseAPI'
import { payloadOf, withDefaults } from './payload'

export type ModConfigChanges = { id: number } & Partial<ModConfig>
export type StdMsgChanges = { id: number } & Partial<StdMsg>
export type NewStdMsg = { configid: number } & Partial<StdMsg>

export interface NewModConfig {
  name: string
  /** The configuration to copy. */
  id?: number
  configuring?: boolean
}

export class ModConfigsAPI extends BaseAPI {
  async fetchConfig(query: { id: number; configuring?: boolean }) {
    // `stdmsgs` defaults to an empty list, so callers can loop over it even when the answer brings
    // none.
    return withDefaults(payloadOf<ModConfig>(await this.$get('/modconfig', query), 'config'), { stdmsgs: [] })
  }

  async addModConfig(config: NewModConfig) {
    return payloadOf<number>(await this.$postOnce('/modconfig', config), 'id')
  }

  async patchConfig(changes: ModConfigChanges) {
    await this.$patch('/modconfig', changes)
  }

  async deleteConfig(config: { id: number }) {
    await this.$del('/modconfig', config)
  }

  async fetchStdMsg(id: number) {
    return payloadOf<StdMsg>(await this.$get('/stdmsg', { id }), 'stdmsg')
  }

  async addStdMsg(stdmsg: NewStdMsg) {
    return payloadOf<number>(await this.$postOnce('/stdmsg', stdmsg), 'id')
  }

  async patchStdMsg(changes: StdMsgChanges) {
    await this.$patch('/stdmsg', changes)
  }

  async deleteStdMsg(stdmsg: { id: number; configid: number }) {
    await this.$del('/stdmsg', stdmsg)
  }
}
