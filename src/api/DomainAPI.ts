import { BaseAPI } from './BaseAPI'
import { listOf } from './payload'

export class DomainAPI extends BaseAPI {
  /** The mail domains that somebody may have meant. Nothing depends on them. */
  async suggest(domain: string) {
    return listOf<string>(await this.$get('/domains', { domain }, false), 'suggestions')
  }
}
