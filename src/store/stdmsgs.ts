import { defineStore } from 'pinia'
import { isOutcomeUnknown } from '@/api/errors'
import type { NewStdMsg, StdMsgChanges } from '@/api/ModConfigsAPI'
import type { StdMsg } from '@/records/modconfig'
import { useModConfigsStore } from './modconfigs'

/** Standard messages one by one; they are held in their configurations. */
export const useStdMsgsStore = defineStore('stdmsgs', {
  actions: {
    async fetch({ id }: { id: number }): Promise<StdMsg> {
      return this.$api.modconfigs.fetchStdMsg(id)
    },

    async add(stdmsg: NewStdMsg) {
      const id = await this.$api.modconfigs.addStdMsg(stdmsg).catch((error) => {
        // The configuration must show whether it was added, or it would be added again.
        if (isOutcomeUnknown(error)) useModConfigsStore().refreshConfig(stdmsg.configid)
        throw error
      })
      useModConfigsStore().keepNewStdMsg({ title: '', ...stdmsg, id })
    },

    async update(changes: StdMsgChanges) {
      await this.$api.modconfigs.patchStdMsg(changes)
      useModConfigsStore().keepStdMsg(changes)
    },

    async delete(stdmsg: { id: number; configid: number }) {
      await this.$api.modconfigs.deleteStdMsg(stdmsg)
      useModConfigsStore().dropStdMsg(stdmsg.id)
    },
  },
})
