import type { DonationFigures } from '@/records/donation'
import { BaseAPI } from './BaseAPI'
import { payloadOf } from './payload'

type Figure = number | string | null

const wholePounds = (figure?: Figure) => parseInt(`${figure}`) || 0

export interface NewDonation {
  userid: number
  /** In pounds. */
  amount: number
  /** YYYY-MM-DD */
  date: string
}

export class DonationsAPI extends BaseAPI {
  /** This month's target and what has come in, in whole pounds: a group's, or the network's. */
  async fetch(groupid?: number | null): Promise<DonationFigures> {
    const answer = await this.$get('/donations', { groupid })
    const donations = payloadOf<{ target?: Figure; raised?: Figure }>(answer, 'donations')
    return { target: wholePounds(donations.target), raised: wholePounds(donations.raised) }
  }

  /** Records what was given outside the app. A missing or zero id means that it was not recorded. */
  async add(donation: NewDonation) {
    return (await this.$putOnce<{ id?: number | null }>('/donations', donation)).id
  }
}
