import { BaseAPI } from './BaseAPI'

export class LogoAPI extends BaseAPI {
  /** The logo of the day; nothing on most days. Nobody misses it when it can't be had. */
  async fetch() {
    return (await this.$get<{ logo?: { path: string } }>('/logo', {}, false)).logo?.path
  }
}
