import { dequal } from 'dequal/lite'
import { toRaw } from 'vue'
import type { Context, Page, Stored } from '@/records/common'

/** A store's records by id. Its field is called `list`, whatever the records are. */
export type Cache<Entry> = Record<number, Entry>

/** What is known of a record when one copy of it is older than another. */
type Combine<Entry> = (older: Entry, newer: Entry) => Entry

/** Counts requests and changes. A higher number is later. */
let clock = 0
/** For each cache, when its records were asked for, changed or dropped. */
const times = new WeakMap<object, Map<number, number>>()

function timesOf(cache: object) {
  const key = toRaw(cache)
  if (!times.has(key)) times.set(key, new Map())
  return times.get(key)!
}

/** Call this before a request whose answer goes into a cache: an answer that comes late is recognised by it. */
export const beginRequest = () => ++clock

/** Whether a record was asked for, changed or dropped later than a request began. */
export const isNewer = (cache: object, id: number, began: number) => (timesOf(cache).get(id) ?? 0) > began

/**
 * Puts fetched records into a cache, and returns them as they are there. A record that is newer there stays, and one
 * that has left since the request began doesn't come back. One that hasn't changed stays the same object, so that
 * nothing that shows it is drawn anew. `combine` is for records that don't always hold all their fields.
 *
 *     const began = beginRequest()
 *     const stories = await this.$api.stories.fetch(query)
 *     return keep(this.list, stories, began)
 */
export function keep<Entry extends Stored & { id: number }>(
  cache: Cache<Entry>,
  records: Entry[],
  began: number,
  combine: Combine<Entry> = (_, newer) => newer,
): Entry[] {
  for (const record of records) {
    const { id } = record
    const cached = toRaw(cache)[id]
    const isLate = isNewer(cache, id, began)
    if (isLate && !cached) continue
    if (!isLate) timesOf(cache).set(id, began)
    const known = !cached ? record : isLate ? combine(record, cached) : combine(cached, record)
    const fresh = { ...known, addedToStore: Date.now() }
    if (cached && dequal({ ...cached, addedToStore: fresh.addedToStore }, fresh)) {
      cache[id]!.addedToStore = fresh.addedToStore
    } else cache[id] = fresh
  }
  return records.flatMap(({ id }) => cache[id] ?? [])
}

/** For records that hold only a part of their fields: the other fields stay as they are. */
export const addFields = <Entry extends object>(older: Entry, newer: Entry): Entry => ({ ...older, ...newer })

/** The same as `keep` for a whole list: what is no longer in it leaves the cache. */
export function keepOnly<Entry extends Stored & { id: number }>(
  cache: Cache<Entry>,
  records: Entry[],
  began: number,
  combine?: Combine<Entry>,
) {
  const listed = new Set(records.map(({ id }) => id))
  for (const { id } of Object.values(toRaw(cache))) {
    if (!listed.has(id) && !isNewer(cache, id, began)) delete cache[id]
  }
  return keep(cache, records, began, combine)
}

/** Changes a cached record. Answers to requests that began earlier don't undo it. */
export function change<Entry extends object>(cache: Cache<Entry>, id: number, changes: Partial<Entry> = {}) {
  if (!cache[id]) return
  timesOf(cache).set(id, ++clock)
  Object.assign(cache[id], changes)
}

/** Takes a record out of a cache. Answers to requests that began earlier don't bring it back. */
export function drop(cache: object, id: number) {
  timesOf(cache).set(id, ++clock)
  delete (cache as Cache<unknown>)[id]
}

/**
 * The page in a server's answer to a request that carried the context `asked`. An empty page ends the list, and so
 * does one with the same context again: some servers repeat the last page without end.
 */
export function pageOf<Entry>(
  records: Entry[],
  context: Context | null | undefined,
  asked: Context | null | undefined,
): Page<Entry> {
  const moved = records.length && context && !dequal(context, asked)
  return { records, context: moved ? context : null }
}
