import { BaseAPI } from './BaseAPI'

export class ConfigAPI extends BaseAPI {
  fetch(query: { key: string }) {
    return this.$get<{ values: { value: string }[] }>('/config', query)
  }
}
