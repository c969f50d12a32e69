import { defineStore } from 'pinia'
import type { ModConfigChanges, NewModConfig, StdMsgChanges } from '@/api/ModConfigsAPI'
import type { ModConfig } from '@/records/modconfig'
import { LatestRequest } from './LatestRequest'
import { SaveQueue } from './SaveQueue'

interface ModConfigsState {
  /** Every configuration that the moderator can use. */
  list: ModConfig[]
  /** The one that is open in the settings, in full. */
  current: ModConfig | null
}

const lists = new LatestRequest()
const openings = new LatestRequest()
const saves = new SaveQueue()

export const useModConfigsStore = defineStore('modconfigs', {
  state: (): ModConfigsState => ({ list: [], current: null }),

  saved: ({ list }) => ({ list }),

  getters: {
    configs: (state): ModConfig[] => [...state.list],
  },

  actions: {
    async fetch() {
      const request = saves.fetch(() => this.$api.session.fetch({ components: ['configs'] }))
      await lists.run(request, ({ configs }) => {
        if (configs) this.list = configs
      })
    },

    async fetchConfig(query: { id: number; configuring?: boolean }) {
      const request = saves.fetch(() => this.$api.modconfigs.fetchConfig(query))
      await openings.run(request, (config) => {
        this.current = config
      })
    },

    async add(config: NewModConfig): Promise<number> {
      return this.$api.modconfigs.addModConfig(config)
    },

    updateConfig(changes: ModConfigChanges) {
      return saves.save(changes.id, async () => {
        await this.$api.modconfigs.patchConfig(changes)
        for (const config of [this.current, ...this.list]) {
          if (config?.id === changes.id) Object.assign(config, changes)
        }
      })
    },

    async delete({ id }: { id: number }) {
      await this.$api.modconfigs.deleteConfig({ id })
    },

    keepStdMsg(changes: StdMsgChanges) {
      saves.noteChange()
      const stdmsg = this.current?.stdmsgs.find(({ id }) => id === changes.id)
      if (stdmsg) Object.assign(stdmsg, changes)
    },

    dropStdMsg(dropped: number) {
      saves.noteChange()
      if (this.current) this.current.stdmsgs = this.current.stdmsgs.filter(({ id }) => id !== dropped)
    },
  },
})
