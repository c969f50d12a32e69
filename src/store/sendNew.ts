import { isOutcomeUnknown } from '@/api/errors'
import { storeResets } from '.'
import { sendChange, type Effects } from './sendChange'

/** By what was sent: how to find what it made, for as long as it is not known whether that was made. */
const unconfirmed = new Map<string, () => unknown>()

/** Returns a function that finds a record that has come since. It resembles what was sent, for only its id is new. */
export function findAdded<Entry extends { id: number }>(
  listed: () => Entry[] | undefined,
  resembles: (entry: Entry) => boolean,
) {
  const known = new Set(listed()?.map(({ id }) => id))
  return () => listed()?.find((entry) => !known.has(entry.id) && resembles(entry))?.id
}

/**
 * `sendChange` for something new that must not be there twice. When the answer is lost it is looked for, then and
 * before the same is sent again. `find` gives the result of the change, once `reread` has brought what was made.
 */
export async function sendNew<Result>(
  content: unknown,
  request: () => Promise<Result>,
  { find, ...effects }: Effects<Result> & { find: () => Result | undefined },
): Promise<Result> {
  const key = JSON.stringify([storeResets.now(), content])
  const findEarlier = unconfirmed.get(key) as typeof find | undefined
  if (findEarlier) await effects.reread()
  let result = findEarlier?.()
  if (result === undefined) {
    // What is known now may hold an earlier try's result, which only the first search takes for new.
    const search = findEarlier ?? find
    result = await sendChange(request(), effects).catch((error) => {
      if (!isOutcomeUnknown(error)) throw error
      unconfirmed.set(key, search)
      const made = search()
      if (made === undefined) throw error
      return made
    })
  }
  unconfirmed.delete(key)
  return result
}
