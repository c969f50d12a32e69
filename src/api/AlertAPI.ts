import type { Alert } from '@/records/alert'
import { BaseAPI } from './BaseAPI'
import { recordsOf } from './payload'

export interface NewAlert {
  /** The mailbox that it comes from. */
  from: string
  subject: string
  text: string
  html?: string | null
  /** Asks the readers to confirm that they got it. */
  askclick: 0 | 1
  /** Mails every address of each volunteer, not just the first. */
  tryhard: 0 | 1
  groupid: number | 'AllTrovana'
}

export class AlertAPI extends BaseAPI {
  /** All alerts, or the one with the id, with its statistics. */
  async fetch(query?: { id: number }) {
    return recordsOf<Alert>(await this.$get('/alert', query), 'alert')
  }

  async add(alert: NewAlert) {
    await this.$putOnce('/alert', alert)
  }

  /** Notes that its reader got it. */
  async record(alert: { id: number }) {
    await this.$post('/alert', alert)
  }
}
