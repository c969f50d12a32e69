import { defineStore } from 'pinia'
import { isOutcomeUnknown } from '@/api/errors'
import type { ModConfigChanges, NewModConfig, StdMsgChanges } from '@/api/ModConfigsAPI'
import { withDefaults } from '@/api/payload'
import type { ModConfig, StdMsg } from '@/records/modconfig'
import { refreshAfterChange } from './cache'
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
        if (configs) this.list = configs.map((config) => withDefaults(config, { stdmsgs: [] }))
      })
    },

    async fetchConfig(query: { id: number; configuring?: boolean }) {
      const request = saves.fetch(() => this.$api.modconfigs.fetchConfig(query))
      await openings.run(request, (config) => {
        this.current = config
      })
    },

    async add(config: NewModConfig): Promise<number> {
      const id = await this.$api.modconfigs.addModConfig(config).catch((error) => {
        // The list must show whether it was created, or it would be created again.
        if (isOutcomeUnknown(error)) void this.refresh()
        throw error
      })
      saves.noteChange()
      this.list.push({ id, name: config.name, stdmsgs: [] })
      void this.refresh()
      return id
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
      saves.noteChange()
      this.list = this.list.filter((config) => config.id !== id)
    },

    /** Fetches the list again. The edits of the open configuration reach it at once, even if that fails. */
    refresh() {
      const { current } = this
      this.list = this.list.map((config) => (config.id === current?.id ? { ...current } : config))
      return refreshAfterChange(this.fetch())
    },

    /** Shows a new message at once, and then fetches what the server has filled in. */
    keepNewStdMsg(stdmsg: StdMsg) {
      saves.noteChange()
      if (this.current?.id !== stdmsg.configid) return
      if (!this.current.stdmsgs.some(({ id }) => id === stdmsg.id)) this.current.stdmsgs.push(stdmsg)
      this.refreshConfig(stdmsg.configid)
    },

    /** Fetches a configuration again, if it is still the open one. */
    refreshConfig(id: number) {
      if (this.current?.id === id) void refreshAfterChange(this.fetchConfig({ id, configuring: true }))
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
