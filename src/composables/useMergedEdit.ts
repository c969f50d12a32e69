import { ExplainedError } from '@/api/errors'
import { isSame, mergeEdits, type Clash, type DraftNames } from '@/utils/mergeEdits'
import { useConfirm, type Question } from './useConfirm'
import { useIsSeen } from './useShown'

const quote = (theirs: unknown) =>
  [theirs].flat().flatMap((text) => (text && typeof text === 'string' ? `“${text}”` : []))

const questionAbout = (
  noun: string,
  clashes: Clash[],
  describe: (theirs: unknown) => string[],
): Question => ({
  title: `Somebody else has changed this ${noun}`,
  message: [
    `They changed the ${[...new Set(clashes.map(({ name }) => name))].join(' and the ')} too.`,
    ...clashes.flatMap(({ theirs }) => describe(theirs)),
    'Save yours instead?',
  ],
})

/**
 * For saving an edit of a record that others may have changed since the form opened. Give it the draft as it began, as
 * it is now, and as the server has it by now. It asks only where both have changed one field, and resolves to nothing
 * if the person declines.
 *
 *     const edit = await merge(before, draft.value, draftOf(await readAgain()))
 *     if (!edit) return false
 *     await send({ id, ...edit.changes })
 *
 * `before` also identifies the edit: keep the same object for all tries, and take a new one after a success.
 */
export function useMergedEdit<Draft extends object>(
  noun: string,
  names: DraftNames<Draft>,
  /** Shows others' version of a field in the question. */
  describe: (theirs: unknown) => string[] = quote,
) {
  const { confirm } = useConfirm()
  const isSeen = useIsSeen()
  // The answer to an earlier try may have been lost.
  const tries = new WeakMap<Draft, Partial<Draft>[]>()

  return async function merge(
    before: Draft,
    mine: Draft,
    theirs: Draft | undefined,
    /** Reads the record once more after the question, since others may change it while that is open. */
    reread = async () => theirs,
    answered?: Clash[],
  ) {
    if (!theirs) throw new ExplainedError(`This ${noun} isn't there any more.`)
    const earlier = tries.get(before) ?? []
    const { clashes, ...edit } = mergeEdits(names, { before, mine, theirs, tries: earlier })
    if (clashes.length && !isSame(clashes, answered)) {
      if (!(await confirm(questionAbout(noun, clashes, describe)))) {
        if (isSeen()) return undefined
        // No question opens over the next page.
        throw new ExplainedError(`Somebody else has changed this ${noun} too, so yours wasn't saved.`)
      }
      return merge(before, mine, await reread(), reread, clashes)
    }
    tries.set(before, [...earlier, edit.changes])
    return edit
  }
}
