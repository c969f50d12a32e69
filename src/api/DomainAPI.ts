import { BaseAPI } from './BaseAPI'

export class DomainAPI extends BaseAPI {
  /** The mail domains that somebody may have meant. Nothing depends on them. */
  async suggest(domain: string) {
    return (await this.$get<{ suggestions: string[] }>('/domains', { domain }, false)).suggestions
  }
}
