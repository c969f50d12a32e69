import type { Api } from '@/api'
import { isRefusal } from '@/api/errors'
import type { HappeningAPI, HappeningQuery } from '@/api/HappeningAPI'
import type { Page } from '@/records/common'
import type { CommunityEvent, Edited, HappeningDate } from '@/records/happening'
import { beginRequest, change, drop, keep, pageOf, type Cache } from './helpers/cache'
import { sendChange } from './helpers/sendChange'

interface HappeningState<Entry> {
  list: Cache<Entry>
}

/** Lets actions that stand outside of a store use its state and each other. */
const actionsOn =
  <State>() =>
  <Actions>(actions: Actions & ThisType<State & Actions & { $api: Api }>): Actions =>
    actions

interface Dates {
  id: number
  olddates: HappeningDate[]
  newdates: HappeningDate[]
}

/** The store of events and that of calls for volunteers are the same, on two resources of the server. */
export function happenings<Entry extends CommunityEvent>(clientOf: (api: Api) => HappeningAPI<Entry>) {
  type State = HappeningState<Entry>

  return {
    state: (): State => ({ list: {} }),

    getters: {
      get:
        (state: State) =>
        (id: number | string): Entry | undefined =>
          state.list[Number(id)],
    },

    actions: actionsOn<State>()({
      async fetch(query?: HappeningQuery): Promise<Page<Entry>> {
        const began = beginRequest()
        const { records, context } = await clientOf(this.$api).fetch(query)
        return { ...pageOf(records, context, query?.context), records: keep(this.list, records, began) }
      },

      /** Resolves to the new record's id. */
      add(happening: Edited<Entry>) {
        return clientOf(this.$api).add(happening)
      },

      /** Also approves: with `pending` false. */
      async save(changes: Edited<Entry> & { id: number }) {
        await this.send(changes.id, clientOf(this.$api).save(changes), {
          apply: () => this.change(changes.id, changes),
        })
      },

      async delete({ id }: { id: number }) {
        await this.send(id, clientOf(this.$api).del(id), { apply: () => this.forget(id), showsAll: true })
      },

      send(id: number, request: Promise<void>, shown: { apply?: () => void; showsAll?: boolean }) {
        return sendChange(request, { ...shown, reread: () => this.reread(id) })
      },

      change(id: number, changes: Edited<Entry>) {
        change(this.list, id, changes as Partial<Entry>)
      },

      forget(id: number) {
        drop(this.list, id)
      },

      async reread(id: number) {
        await this.fetch({ id }).catch((error) => {
          if (!isRefusal(error)) throw error
          this.forget(id)
        })
      },

      // The next four are steps of a longer change, which ends with `save` or a fetch.
      async setPhoto({ id, photoid }: { id: number; photoid: number }) {
        await this.send(id, clientOf(this.$api).setPhoto(id, photoid), { showsAll: true })
      },

      async addGroup({ id, groupid }: { id: number; groupid: number }) {
        await this.send(id, clientOf(this.$api).addGroup(id, groupid), { showsAll: true })
      },

      async removeGroup({ id, groupid }: { id: number; groupid: number }) {
        await this.send(id, clientOf(this.$api).removeGroup(id, groupid), { showsAll: true })
      },

      async setDates(dates: Dates) {
        await this.send(dates.id, this.replaceDates(dates), { showsAll: true })
      },

      // The new dates come first: should anything fail, there are too many dates, never too few.
      async replaceDates({ id, olddates, newdates }: Dates) {
        const client = clientOf(this.$api)
        for (const date of newdates) {
          if (date.start && date.end && !olddates.includes(date)) await client.addDate(id, date)
        }
        for (const date of olddates) {
          if (date.id && !newdates.includes(date)) await client.removeDate(id, date.id)
        }
        // If the refresh fails, the next edit must not start from the old dates.
        this.change(id, { dates: newdates } as Edited<Entry>)
      },
    }),
  }
}
