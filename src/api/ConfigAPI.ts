/*
 * Reads the list of values that the server holds for one configuration key.
 */
import { BaseAPI } from './BaseAPI'
import { withList } from './payload'

export class ConfigAPI extends BaseAPI {
  async fetch(query: { key: string }) {
    return withList(await this.$get<{ values: { value: string }[] }>('/config', query), 'values')
  }
}
