import type { Authority } from '@/records/statistics'
import { BaseAPI } from './BaseAPI'

export class AuthorityAPI extends BaseAPI {
  async fetch(query: { id: number | string }) {
    return (await this.$get<{ authority: Authority }>('/authority', query)).authority
  }
}
