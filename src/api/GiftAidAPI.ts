import type { FoundGiftAid, GiftAid, GiftAidToReview } from '@/records/donation'
import { BaseAPI } from './BaseAPI'
import { listOf } from './payload'

export type Declaration = Pick<GiftAid, 'period' | 'fullname' | 'homeaddress'>

/** What a reviewer decides. The texts that are null stay as they are. */
export interface GiftAidReview {
  id: number
  period: GiftAid['period'] | null
  fullname: string | null
  homeaddress: string | null
  postcode: string | null
  housenameornumber: string | null
  reviewed: boolean
  deleted?: boolean
}

export class GiftAidAPI extends BaseAPI {
  /** One's own declaration, if there is one. */
  async get() {
    return (await this.$get<{ giftaid?: GiftAid }>('/giftaid')).giftaid
  }

  /** What waits for a reviewer. */
  async list() {
    return listOf<GiftAidToReview>(await this.$get('/giftaid', { all: true }), 'giftaids')
  }

  async search(search: string) {
    return listOf<FoundGiftAid>(await this.$get('/giftaid', { search }), 'giftaids')
  }

  /** It is never repeated, because the consent may have been withdrawn meanwhile. */
  async save({ period, fullname, homeaddress }: Declaration) {
    await this.$postOnce('/giftaid', { period, fullname, homeaddress })
  }

  async edit(review: GiftAidReview) {
    await this.$patch('/giftaid', review)
  }

  async remove() {
    await this.$del('/giftaid')
  }
}
