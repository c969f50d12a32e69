import { defineStore } from 'pinia'
import type { LogsQuery, LogType } from '@/api/LogsAPI'
import type { Context } from '@/records/common'
import type { Log } from '@/records/log'
import { RequestCounter } from './cache'

interface LogsState {
  /** In the order in which they came. */
  list: Log[]
  context: Context | null
  /** What the logs page shows. */
  params: { type: LogType; search: string | null }
}

const lists = new RequestCounter()

export const useLogsStore = defineStore('logs', {
  state: (): LogsState => ({ list: [], context: null, params: { type: 'messages', search: null } }),

  saved: () => ({}),

  actions: {
    setParams(params: LogsState['params']) {
      this.params = params
    },

    /** Goes on where the last page ended, whatever context the caller has; resolves to where this one does. */
    async fetch(query: LogsQuery) {
      const list = lists.now()
      const { logs = [], context = null } = await this.$api.logs.fetch({ ...query, context: this.context })
      if (!lists.isStale(list)) {
        this.list.push(...logs)
        this.context = context
      }
      return this.context
    },

    clear() {
      lists.next()
      this.list = []
      this.context = null
    },
  },
})
