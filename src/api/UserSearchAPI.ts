import type { SavedSearch } from '@/records/search'
import { BaseAPI } from './BaseAPI'

export class UserSearchAPI extends BaseAPI {
  async list() {
    return (await this.$get<{ usersearches?: SavedSearch[] }>('/usersearch')).usersearches ?? []
  }

  async del(id: number) {
    await this.$del('/usersearch', { id })
  }
}
