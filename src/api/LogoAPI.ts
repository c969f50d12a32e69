import { BaseAPI } from './BaseAPI'

export class LogoAPI extends BaseAPI {
  /** The logo of the day; nothing on most days. */
  async fetch() {
    return (await this.$getDirect<{ logo?: { path: string } }>('/logo', {})).logo?.path
  }
}
