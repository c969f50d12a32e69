import type { Authority } from '@/records/statistics'
import { BaseAPI } from './BaseAPI'
import { payloadOf } from './payload'

export class AuthorityAPI extends BaseAPI {
  async fetch(query: { id: number | string }) {
    return payloadOf<Authority>(await this.$get('/authority', query), 'authority')
  }
}
