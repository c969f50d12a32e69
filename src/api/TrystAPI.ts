/*
 * Lists, arranges, moves, answers and deletes trysts between two users through `/tryst`.
 */
import type { Tryst } from '@/records/chat'
import { BaseAPI } from './BaseAPI'
import { optionalListOf } from './payload'

export class TrystAPI extends BaseAPI {
  async fetch() {
    return optionalListOf<Tryst>(await this.$get('/tryst'), 'trysts')
  }

  async add(tryst: Pick<Tryst, 'user1' | 'user2' | 'arrangedfor'>) {
    return (await this.$putOnce<{ id: number }>('/tryst', tryst)).id
  }

  edit(tryst: Pick<Tryst, 'id' | 'arrangedfor'>) {
    return this.$patch('/tryst', tryst)
  }

  confirm(id: number) {
    return this.answer({ id, confirm: true })
  }

  decline(id: number) {
    return this.answer({ id, decline: true })
  }

  private answer(data: object) {
    // The answer travels as a flag of its own, `confirm` or `decline`, with no `action` field.
    // Both go through `$harmless`, unlike `edit` and `delete`.
    return this.$harmless(this.$post('/tryst', data))
  }

  delete(id: number) {
    return this.$del('/tryst', { id })
  }
}
