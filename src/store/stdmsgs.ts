/*
 * Sends new, changed and deleted standard messages to the server and passes each accepted change
 * on to the configurations store, which holds the messages. This store has no state of its own,
 * and `fetch` only returns what it reads.
 */
import { defineStore } from 'pinia'
import type { NewStdMsg, StdMsgChanges } from '@/api/ModConfigsAPI'
import type { StdMsg } from '@/records/modconfig'
import { sendChange } from './helpers/sendChange'
import { findAdded, sendNew } from './helpers/sendNew'
import { useModConfigsStore } from './modconfigs'

/** Standard messages one by one; they are kept in their configurations. */
export const useStdMsgsStore = defineStore('stdmsgs', {
  actions: {
    async fetch({ id }: { id: number }): Promise<StdMsg> {
      return this.$api.modconfigs.fetchStdMsg(id)
    },

    async add(stdmsg: NewStdMsg) {
      const configs = useModConfigsStore()
      await sendNew(stdmsg, () => this.$api.modconfigs.addStdMsg(stdmsg), {
        // The server's answer is the new id. A message sent without a title gets an empty one
        // here, and `find` below compares with the same empty title.
        apply: (id) => configs.keepNewStdMsg({ title: '', ...stdmsg, id }),
        reread: () => configs.rereadConfig(stdmsg.configid),
        find: findAdded(
          () => configs.current?.stdmsgs,
          ({ title }) => title === (stdmsg.title ?? ''),
        ),
        kind: `message of configuration ${stdmsg.configid}`,
      })
    },

    async update(changes: StdMsgChanges) {
      const configs = useModConfigsStore()
      await sendChange(this.$api.modconfigs.patchStdMsg(changes), {
        apply: () => configs.keepStdMsg(changes),
        // The changes are sent without naming a configuration here, so the current one is read
        // again. With none open, there is nothing to read.
        reread: async () => configs.current && configs.rereadConfig(configs.current.id),
        showsAll: true,
      })
    },

    async delete(stdmsg: { id: number; configid: number }) {
      const configs = useModConfigsStore()
      await sendChange(this.$api.modconfigs.deleteStdMsg(stdmsg), {
        apply: () => configs.dropStdMsg(stdmsg.id),
        reread: () => configs.rereadConfig(stdmsg.configid),
        showsAll: true,
      })
    },
  },
})
