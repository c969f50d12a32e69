import type { Api } from '@/api'
import { isRefusal } from '@/api/errors'
import type { HappeningAPI, HappeningQuery } from '@/api/HappeningAPI'
import type { Page } from '@/records/common'
import type { CommunityEvent, Edited, HappeningDate } from '@/records/happening'
import { StaleIds, keep, refreshAfterChange, pageOf, type Cache } from './cache'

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
  const staleIds = new StaleIds()

  return {
    state: (): State => ({ list: {} }),

    saved: (): Partial<State> => ({}),

    getters: {
      get:
        (state: State) =>
        (id: number | string): Entry | undefined =>
          state.list[Number(id)],
    },

    actions: actionsOn<State>()({
      async fetch(query?: HappeningQuery): Promise<Page<Entry>> {
        const began = staleIds.now()
        const { records, context } = await clientOf(this.$api).fetch(query)
        keep(this.list, staleIds.present(records, began))
        const page = pageOf(records, context, query?.context)
        return { ...page, records: records.flatMap(({ id }) => this.list[id] ?? []) }
      },

      /** Resolves to the new record's id. */
      add(happening: Edited<Entry>) {
        return clientOf(this.$api).add(happening)
      },

      /** Also approves: with `pending` false. */
      async save(changes: Edited<Entry> & { id: number }) {
        await this.send(changes.id, clientOf(this.$api).save(changes))
        if (this.list[changes.id]) Object.assign(this.list[changes.id], changes)
        await this.refresh(changes.id)
      },

      async delete({ id }: { id: number }) {
        await this.send(id, clientOf(this.$api).del(id))
        this.forget(id)
      },

      forget(id: number) {
        staleIds.add(id)
        delete this.list[id]
      },

      /** A change fails also when its answer is lost or a colleague came first, so the record is read again. */
      async send(id: number, change: Promise<void>) {
        try {
          await change
        } catch (error) {
          this.fetch({ id }).catch((reason) => isRefusal(reason) && this.forget(id))
          throw error
        }
      },

      /** Shows a changed record as the server now has it. Pages that are on their way have it as it was. */
      async refresh(id: number) {
        staleIds.add(id)
        await refreshAfterChange(this.fetch({ id }))
      },

      async setPhoto({ id, photoid }: { id: number; photoid: number }) {
        await clientOf(this.$api).setPhoto(id, photoid)
      },

      async addGroup({ id, groupid }: { id: number; groupid: number }) {
        await clientOf(this.$api).addGroup(id, groupid)
      },

      async removeGroup({ id, groupid }: { id: number; groupid: number }) {
        await clientOf(this.$api).removeGroup(id, groupid)
      },

      // The new dates come first: should anything fail, there are too many dates, never too few.
      async setDates({ id, olddates, newdates }: Dates) {
        const client = clientOf(this.$api)
        for (const date of newdates) {
          if (date.start && date.end) await client.addDate(id, date)
        }
        for (const date of olddates) {
          if (date.id) await client.removeDate(id, date.id)
        }
        // If the refresh fails, the next edit must not start from the old dates.
        if (this.list[id]) this.list[id].dates = newdates
      },
    }),
  }
}
