import { shallowRef } from 'vue'
import { useApi } from '@/api'
import { onLeave } from '@/composables/useShown'
import { saveFile } from '@/phone'
import type { Context } from '@/records/common'
import { pageOf } from '@/store/helpers/cache'
import { RequestCounter } from '@/store/helpers/RequestCounter'

const BATCH_SIZE = 100

/** Writes a community's members to a file. It reads past the store, so that the list on screen is left alone. */
export function useMemberExport() {
  const api = useApi()
  const runs = new RequestCounter()
  const running = shallowRef(false)
  const fetched = shallowRef(0)
  const failure = shallowRef<unknown>()

  async function write(groupid: number, run: number) {
    const { membersCsv, rowOf } = await import('./membersCsv')
    // By id, since two pages may hold the same member.
    const rows = new Map<number, unknown[]>()
    let context: Context | null = null
    do {
      const query = { groupid, collection: 'Approved', summary: false, limit: BATCH_SIZE } as const
      const answer = await api.memberships.fetchMembers({ ...query, context })
      if (runs.isStale(run)) return
      for (const member of answer.members) rows.set(member.id, rowOf(member))
      fetched.value = rows.size
      context = pageOf(answer.members, answer.context, context).context
    } while (context)
    await saveFile({
      name: 'members.csv',
      type: 'text/csv;charset=utf-8',
      // Excel takes a file without a byte-order mark for an older encoding.
      text: `\uFEFF${membersCsv([...rows.values()])}`,
    })
  }

  /** Resolves to whether the file was saved. */
  async function start(groupid: number) {
    const run = runs.next()
    running.value = true
    fetched.value = 0
    failure.value = undefined
    await write(groupid, run).catch((error) => runs.isStale(run) || (failure.value = error))
    if (runs.isStale(run)) return false
    running.value = false
    return !failure.value
  }

  function cancel() {
    runs.next()
    running.value = false
  }

  onLeave(cancel)

  return { running, fetched, failure, start, cancel }
}
