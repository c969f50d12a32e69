import type { Answer } from '@/records/common'
import { GoneError, MissingPayloadError } from './errors'
import { isSignedOut } from './http'

// An answer without what was asked for is a failure, unless the server is known to leave out a list that is empty or a
// record that is gone.

const fieldOf = (answer: Answer, name: string): unknown => Reflect.get(answer, name)

/** A record or a value that the answer must hold. */
export function payloadOf<Value>(answer: Answer, name: string): Value {
  const value = fieldOf(answer, name) ?? undefined
  if (value === undefined) throw new MissingPayloadError(name)
  return value as Value
}

/** A list that the answer must hold. `null` is an empty list, and so is what a visitor gets. */
export function listOf<Entry>(answer: Answer, name: string): Entry[] {
  if (fieldOf(answer, name) === null || isSignedOut(answer)) return []
  return payloadOf<(Entry | null)[]>(answer, name).filter((entry) => entry !== null)
}

/** The same for a list that the server leaves out when it is empty. */
export const optionalListOf = <Entry>(answer: Answer, name: string) =>
  fieldOf(answer, name) === undefined ? [] : listOf<Entry>(answer, name)

/** A record that the server leaves out when it is gone, which counts as a refusal. */
export function recordOf<Value>(answer: Answer, name: string): Value {
  if (!fieldOf(answer, name) && !isSignedOut(answer)) throw new GoneError(name)
  return payloadOf(answer, name)
}

/** The whole answer, with its list checked as by `listOf`. */
export function withList<Whole extends Answer>(answer: Whole, name: keyof Whole & string): Whole {
  return { ...answer, [name]: listOf(answer, name) }
}

/** A count that the answer must hold. A visitor's is 0. */
export const countOf = (answer: Answer, name: string) =>
  isSignedOut(answer) ? 0 : payloadOf<number>(answer, name)

/** One record that was asked for by itself stands under the name of its kind, a list under the plural. */
export function recordsOf<Entry>(answer: Answer, name: string, plural = `${name}s`): Entry[] {
  const one = fieldOf(answer, name)
  return one && !fieldOf(answer, plural) ? [one as Entry] : listOf(answer, plural)
}

/** Fills in the fields that screens rely on, where the server has left them out or sent `null`. */
export function withDefaults<Entry extends object>(record: Entry, defaults: Partial<Entry>): Entry {
  const missing = Object.entries(defaults).filter(([field]) => (Reflect.get(record, field) ?? null) === null)
  return missing.length ? { ...record, ...Object.fromEntries(missing) } : record
}
