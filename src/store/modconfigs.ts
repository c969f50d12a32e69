import { defineStore } from 'pinia'
import type { ModConfigChanges, NewModConfig, StdMsgChanges } from '@/api/ModConfigsAPI'
import type { ModConfig } from '@/records/modconfig'
import { RequestCounter } from './cache'

interface ModConfigsState {
  /** Every configuration that the moderator can use. */
  list: ModConfig[]
  /** The one that is open in the settings, in full. */
  current: ModConfig | null
}

const lists = new RequestCounter()
const openings = new RequestCounter()

export const useModConfigsStore = defineStore('modconfigs', {
  state: (): ModConfigsState => ({ list: [], current: null }),

  saved: ({ list }) => ({ list }),

  getters: {
    configs: (state): ModConfig[] => [...state.list],
  },

  actions: {
    async fetch() {
      const request = lists.next()
      const { configs } = await this.$api.session.fetch({ components: ['configs'] })
      if (configs && !lists.isStale(request)) this.list = configs
    },

    async fetchConfig(query: { id: number; configuring?: boolean }) {
      const opening = openings.next()
      const config = await this.$api.modconfigs.fetchConfig(query)
      if (!openings.isStale(opening)) this.current = config
    },

    async add(config: NewModConfig): Promise<number> {
      return this.$api.modconfigs.addModConfig(config)
    },

    async updateConfig(changes: ModConfigChanges) {
      await this.$api.modconfigs.patchConfig(changes)
      if (this.current?.id === changes.id) Object.assign(this.current, changes)
    },

    async delete({ id }: { id: number }) {
      await this.$api.modconfigs.deleteConfig({ id })
    },

    keepStdMsg(changes: StdMsgChanges) {
      const stdmsg = this.current?.stdmsgs.find(({ id }) => id === changes.id)
      if (stdmsg) Object.assign(stdmsg, changes)
    },

    dropStdMsg(dropped: number) {
      if (this.current) this.current.stdmsgs = this.current.stdmsgs.filter(({ id }) => id !== dropped)
    },
  },
})
