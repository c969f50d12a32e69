import type { Context } from '@/records/common'
import type { Log } from '@/records/log'
import { BaseAPI } from './BaseAPI'
import { withList } from './payload'

export type LogType = 'messages' | 'memberships' | 'user'

export interface LogsQuery {
  /** What happened to a group's posts, to its members, or to one person everywhere. */
  logtype: LogType
  groupid?: number
  userid?: number
  modmailsonly?: boolean
  search?: string | null
  limit?: number
  context?: Context | null
}

export class LogsAPI extends BaseAPI {
  async fetch(query: LogsQuery) {
    return withList(await this.$get<{ logs: Log[]; context?: Context }>('/logs', query), 'logs')
  }
}
