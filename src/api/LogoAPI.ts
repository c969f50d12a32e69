import { BaseAPI } from './BaseAPI'

export class LogoAPI extends BaseAPI {
  /** The logo of the day; nothing on most days. Failures are not reported. */
  async fetch() {
    return (await this.$get<{ logo?: { path: string } }>('/logo', {}, false)).logo?.path
  }
}
