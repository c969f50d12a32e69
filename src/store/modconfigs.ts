/*
 * Keeps the list of configurations and a full copy of the open one in step with the server. Reads
 * pass through the save queue and then through a latest-request guard, so that a superseded answer
 * is not stored. Changes come with an apply function for the local state and a reread function for
 * fetching it again. Changes to standard messages are not sent from here but only reported,
 * through the three methods at the end.
 */
import { defineStore } from 'pinia'
import { isRefusal } from '@/api/errors'
import type { ModConfigChanges, NewModConfig, StdMsgChanges } from '@/api/ModConfigsAPI'
import { withDefaults } from '@/api/payload'
import type { ModConfig, StdMsg } from '@/records/modconfig'
import { LatestRequest } from './helpers/LatestRequest'
import { SaveQueue } from './helpers/SaveQueue'
import { sendChange } from './helpers/sendChange'
import { findAdded, sendNew } from './helpers/sendNew'

interface ModConfigsState {
  /** Every configuration that the moderator can use. */
  configs: ModConfig[]
  /** The one that is open in the settings, in full. */
  current: ModConfig | null
}

/**
 * Lists and openings are guarded apart, so that opening a configuration does not discard a list
 * that is still on its way.
 */
const lists = new LatestRequest()
const openings = new LatestRequest()
const saves = new SaveQueue()

export const useModConfigsStore = defineStore('modconfigs', {
  state: (): ModConfigsState => ({ configs: [], current: null }),

  saved: ({ configs }) => ({ configs }),

  actions: {
    async fetch() {
      const request = saves.fetch(() => this.$api.session.fetch({ components: ['configs'] }))
      await lists.run(request, ({ configs }) => {
        if (configs) this.configs = configs.map((config) => withDefaults(config, { stdmsgs: [] }))
      })
    },

    /** Opens a configuration, unless another one has been opened before the answer comes. */
    async fetchConfig(query: { id: number; configuring?: boolean }) {
      const request = saves.fetch(() => this.$api.modconfigs.fetchConfig(query))
      await openings.run(request, (config) => {
        this.current = config
      })
      // The caller gets its own answer even if it was not stored because another opening came
      // later.
      return request
    },

    add(config: NewModConfig): Promise<number> {
      const apply = (id: number) => {
        // An addition does not go through save, so the queue has to be told of it separately.
        saves.noteChange()
        this.configs.push({ id, name: config.name, stdmsgs: [] })
      }
      const find = findAdded(
        () => this.configs,
        ({ name }) => name === config.name,
      )
      return sendNew(config, () => this.$api.modconfigs.addModConfig(config), {
        apply,
        reread: this.fetch,
        find,
        kind: 'configuration',
      })
    },

    async updateConfig(changes: ModConfigChanges) {
      const apply = () => {
        // The open configuration and its list entry can be separate objects, so both are patched.
        // The optional chaining below covers current being null.
        for (const config of [this.current, ...this.configs]) {
          if (config?.id === changes.id) Object.assign(config, changes)
        }
      }
      await saves.save(changes.id, () =>
        sendChange(this.$api.modconfigs.patchConfig(changes), {
          apply,
          reread: () => this.rereadConfig(changes.id),
          showsAll: true,
        }),
      )
    },

    async delete({ id }: { id: number }) {
      const apply = () => {
        saves.noteChange()
        this.configs = this.configs.filter((config) => config.id !== id)
      }
      const reread = () => Promise.all([this.fetch(), this.rereadConfig(id)])
      await sendChange(this.$api.modconfigs.deleteConfig({ id }), { apply, reread, showsAll: true })
    },

    /** Takes the edits of the open configuration over into the list, and then fetches that again. */
    refresh() {
      const { current } = this
      // The copy is shallow: the list entry gets fields of its own but shares the stdmsgs array
      // with the open configuration.
      this.configs = this.configs.map((config) => (config.id === current?.id ? { ...current } : config))
      return this.fetch()
    },

    /** Reads a configuration again, if it is still the open one. */
    async rereadConfig(id: number) {
      if (this.current?.id !== id) return
      try {
        return await this.fetchConfig({ id, configuring: true })
      } catch (error) {
        if (!isRefusal(error)) throw error
        // Another configuration may have been opened during the wait, so the id is compared again
        // before closing.
        if (this.current?.id === id) this.current = null
      }
    },

    keepNewStdMsg(stdmsg: StdMsg) {
      saves.noteChange()
      if (this.current?.id !== stdmsg.configid) return
      // A reread may have brought the message already, so it is added only if its id is not there
      // yet.
      if (!this.current.stdmsgs.some(({ id }) => id === stdmsg.id)) this.current.stdmsgs.push(stdmsg)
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
