import { BaseAPI } from './BaseAPI'
import { listOf } from './payload'

export class DomainAPI extends BaseAPI {
  /** Suggestions for a mistyped mail domain. They are optional. */
  async suggest(domain: string) {
    return listOf<string>(await this.$getDirect('/domains', { domain }), 'suggestions')
  }
}
