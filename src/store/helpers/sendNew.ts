import { isOutcomeUnknown, OutcomeUnknownError } from '@/api/errors'
import { logFailure } from '@/utils/logFailure'
import { storeResets } from '..'
import { notForLong, sendChange, type Effects } from './sendChange'

interface Attempt {
  content: string
  find: () => unknown
}

/** What was sent, and how to find what it made, for as long as it is not known whether that was made. */
const unconfirmed = new Map<string, Attempt>()

const FOUND_LATE = 'Your first try went through after all. Press again only if you want this one as well.'

/** Returns a function that finds a record that resembles what is sent and was not listed before. */
export function findAdded<Entry extends { id: number }>(
  listed: () => Entry[] | undefined,
  resembles: (entry: Entry) => boolean,
) {
  const known = new Set(listed()?.map(({ id }) => id))
  return () => listed()?.find((entry) => !known.has(entry.id) && resembles(entry))?.id
}

interface NewEffects<Result> extends Effects<Result> {
  /** Gives the result of the change, once `reread` has brought what was made. */
  find: () => Result | undefined | Promise<Result | undefined>
  /** What is added one at a time, such as a note on a member: it may be edited before the next try. */
  kind: string
}

/**
 * `sendChange` for something new that must not be there twice. After a lost answer it is looked for, at once and again
 * before the next of its `kind` is sent. If somebody has changed the text between two tries and the first try went
 * through, nothing is sent, and they are told. `store/stdmsgs.ts` has an example.
 */
export async function sendNew<Result>(
  data: unknown,
  request: () => Promise<Result>,
  { find, kind, ...effects }: NewEffects<Result>,
): Promise<Result> {
  const content = JSON.stringify(data)
  const key = JSON.stringify([storeResets.now(), kind])
  const earlier = unconfirmed.get(key)
  const isSame = earlier?.content === content
  if (earlier) await effects.reread()
  let result = (await earlier?.find()) as Result | undefined
  if (result !== undefined && !isSame) {
    unconfirmed.delete(key)
    throw new OutcomeUnknownError(kind, FOUND_LATE)
  }
  if (result === undefined) {
    // Keep the first search: it remembers what was listed before the first try.
    const search = isSame ? (earlier.find as typeof find) : find
    result = await sendChange(request(), effects).catch(async (error) => {
      if (!isOutcomeUnknown(error)) throw error
      unconfirmed.set(key, { content, find: search })
      const made = await notForLong(search()).catch(logFailure('Result still unknown'))
      if (made === undefined) throw error
      return made
    })
  }
  unconfirmed.delete(key)
  return result
}
