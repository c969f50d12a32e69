import { defineStore } from 'pinia'
import type { LogsQuery } from '@/api/LogsAPI'
import type { Page } from '@/records/common'
import type { Log } from '@/records/log'
import { pageOf } from './helpers/cache'

/** Log entries never change, so they need no cache: each list holds its own. */
export const useLogsStore = defineStore('logs', {
  actions: {
    async fetch(query: LogsQuery): Promise<Page<Log>> {
      const { logs, context } = await this.$api.logs.fetch(query)
      return pageOf(logs, context, query.context)
    },
  },
})
