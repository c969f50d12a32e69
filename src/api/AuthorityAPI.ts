/*
 * Looks up one authority by its id, with an empty list as the default for its groups.
 */
import type { Authority } from '@/records/statistics'
import { BaseAPI } from './BaseAPI'
import { payloadOf, withDefaults } from './payload'

export class AuthorityAPI extends BaseAPI {
  async fetch(query: { id: number | string }) {
    const authority = payloadOf<Authority>(await this.$get('/authority', query), 'authority')
    return withDefaults(authority, { groups: [] })
  }
}
