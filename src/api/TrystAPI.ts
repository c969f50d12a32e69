import type { Tryst } from '@/records/chat'
import { BaseAPI } from './BaseAPI'
import { isOutcomeUnknown, NetworkError } from './errors'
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

  /** No read tells what was answered, so nobody can check. Answering once more does no harm. */
  private answer(data: object) {
    return this.$post('/tryst', data).catch((error) => {
      throw isOutcomeUnknown(error) ? new NetworkError(error.message) : error
    })
  }

  delete(id: number) {
    return this.$del('/tryst', { id })
  }
}
