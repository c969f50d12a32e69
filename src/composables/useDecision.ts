import { nextTick, ref, watch } from 'vue'
import { ExplainedError } from '@/api/errors'
import type { Standing } from '@/utils/describeChange'
import { useReading, type CardRecord } from './useReading'

interface Options<Entry> extends CardRecord<Entry> {
  /**
   * Reads the record again, for the card too. Resolves to nothing when it is gone. For a quick decision, a copy that is
   * a few seconds old will do.
   */
  read: (quick: boolean) => Promise<(Entry & Standing) | undefined>
}

/**
 * For the buttons of a card that decide about a record which others may have changed since it was read. `decide` reads
 * the record again. If anything has changed that bears on the decision, it does nothing and fails with the reason, and
 * the next press goes through. A `ChangeNotice` on the card marks what has changed.
 *
 *     const { decide, changed } = useDecision({ noun: 'story', names: { story: 'text' }, shown, read })
 *     const hide = () => act(() => decide(() => stories.hide(story)))
 */
export function useDecision<Entry extends object>({ read, ...card }: Options<Entry>) {
  const { check, takeStanding, changed, accept } = useReading(card)
  const deciding = ref(false)

  // Another of the card's buttons may be pressed before this decision is through.
  watch(
    () => changed.version,
    () => deciding.value && takeStanding(),
  )

  /**
   * With `quick`, a change of the last few seconds doesn't stop the step. That is for a step which the server refuses if
   * somebody else has decided already. The caller looks for other changes afterwards.
   */
  async function decide<Result>(step: () => Promise<Result>, { quick = false } = {}) {
    const pressed = Date.now()
    const change = check(await read(quick), pressed)
    if (change) throw new ExplainedError(change)
    deciding.value = true
    try {
      return await step()
    } finally {
      await nextTick()
      takeStanding()
      deciding.value = false
    }
  }

  return { decide, deciding, changed, accept }
}
