/*
 * Feeds useDecision with the facts of one record, first as the page shows them and then as the
 * store holds them after a reread.
 */
import { useDecision } from '@/composables/useDecision'
import type { Happening } from '@/records/happening'
import { contentOf, draftOf, HAPPENING_FIELDS } from './dialog/draft'
import type { HappeningKind } from './kinds'

/** Checks decisions about an event or an opportunity. */
export function useHappeningDecision(kind: HappeningKind, record: () => Happening | undefined) {
  const store = kind.useStore()
  // `state` stays undefined while the record is pending.
  const factsOf = (one?: Happening) => ({
    id: one?.id,
    ...contentOf(draftOf(kind, one)),
    state: one?.pending ? undefined : 'has been approved',
  })

  return useDecision({
    noun: kind.noun,
    names: HAPPENING_FIELDS,
    shown: () => factsOf(record()),
    async read() {
      // The id is read before the wait, so the lookup below concerns the same record even if
      // `record()` changes meanwhile.
      const { id } = record()!
      await store.reread(id)
      const current = store.get(id)
      return current && factsOf(current)
    },
  })
}
