import type { MergeOffer } from '@/records/merge'
import { BaseAPI } from './BaseAPI'

export interface Accounts {
  user1: number
  user2: number
}

/** The two values by which a mailed link names an offer. */
export interface OfferKey {
  id: string
  uid: string
}

export class MergeAPI extends BaseAPI {
  /** Resolves to nothing for an offer that is no longer open. */
  async fetch(offer: OfferKey) {
    return (await this.$get<{ merge?: MergeOffer }>('/merge', offer)).merge
  }

  /** Asks the person behind two accounts, by mail, whether to keep both. */
  async ask(accounts: Accounts) {
    await this.$putOnce('/merge', accounts)
  }

  /** The two accounts belong to different people. */
  async ignore(accounts: Accounts) {
    await this.$del('/merge', accounts)
  }

  /** Keeps the first account. */
  async accept(answer: OfferKey & Accounts) {
    await this.$post('/merge', { ...answer, action: 'Accept' })
  }

  async reject(answer: OfferKey & Accounts) {
    await this.$post('/merge', { ...answer, action: 'Reject' })
  }
}
