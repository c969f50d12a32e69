/*
 * Reads, adds, edits and deletes invitations through `/invitation`, where only adding is barred
 * from a second attempt after a lost answer.
 */
import { BaseAPI } from './BaseAPI'

export class InvitationAPI extends BaseAPI {
  fetch(query?: object) {
    return this.$get('/invitation', query)
  }

  async add(invitation: object) {
    return (await this.$putOnce<{ id: number }>('/invitation', invitation)).id
  }

  async save(changes: { id: number }) {
    await this.$patch('/invitation', changes)
  }

  async del(id: number) {
    await this.$del('/invitation', { id })
  }
}
