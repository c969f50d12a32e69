import { BaseAPI } from './BaseAPI'
import { payloadOf } from './payload'

type Figure = number | string

export interface NewDonation {
  userid: number | string
  /** In pounds. */
  amount: number | string
  date: string | Date
}

export class DonationsAPI extends BaseAPI {
  /** This month's target and what has come in, in whole pounds: a group's, or the network's. */
  async fetch(groupid?: number | null) {
    const answer = await this.$get('/donations', { groupid })
    const donations = payloadOf<{ target: Figure; raised: Figure }>(answer, 'donations')
    return { target: parseInt(`${donations.target}`), raised: parseInt(`${donations.raised}`) }
  }

  /** Records what was given outside the app. */
  async add(donation: NewDonation) {
    return (await this.$putOnce<{ id: number }>('/donations', donation)).id
  }
}
