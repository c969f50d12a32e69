/*
 * Reads the list of saved searches, where a missing list counts as empty, and deletes one by id.
 */
import type { SavedSearch } from '@/records/search'
import { BaseAPI } from './BaseAPI'
import { optionalListOf } from './payload'

export class UserSearchAPI extends BaseAPI {
  async list() {
    return optionalListOf<SavedSearch>(await this.$get('/usersearch'), 'usersearches')
  }

  async del(id: number) {
    await this.$del('/usersearch', { id })
  }
}
