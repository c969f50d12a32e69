import { dequal } from 'dequal/lite'
import { toRaw } from 'vue'
import type { Context, Page, Stored } from '@/records/common'

/** A store's records by id. Its field is called `list`, whatever the records are. */
export type Cache<Entry> = Record<number, Entry>

/**
 * Puts fetched records into a cache, in the place of older copies. One that hasn't changed stays the same
 * object, so that nothing that shows it is drawn anew.
 */
export function keep<Entry extends Stored & { id: number }>(cache: Cache<Entry>, records: Entry[]) {
  for (const record of records) {
    const fresh = { ...record, addedToStore: Date.now() }
    const held = toRaw(cache)[record.id]
    if (held && dequal({ ...held, addedToStore: fresh.addedToStore }, fresh)) {
      cache[record.id]!.addedToStore = fresh.addedToStore
    } else cache[record.id] = fresh
  }
  return cache
}

/** The same for records that hold only a part of their fields: the other fields stay as they are. */
export function merge<Entry extends Stored & { id: number }>(cache: Cache<Entry>, records: Entry[]) {
  const held = toRaw(cache)
  return keep(
    cache,
    records.map((record) => ({ ...held[record.id], ...record })),
  )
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

/**
 * Detects stale answers. A store reads the number before a request, advances it when the list is cleared, and
 * drops the answers that carry an older number.
 */
export class RequestCounter {
  private request = 0

  next = () => ++this.request
  now = () => this.request
  isStale = (request: number) => request !== this.request
}

/**
 * Remembers the ids that were removed from a cache or changed in it, so that an answer requested earlier can't
 * bring back the old record, such as an approved post into its queue.
 */
export class StaleIds {
  private clock = 0
  private readonly left = new Map<number, number>()

  now = () => this.clock
  add = (id: number) => void this.left.set(id, ++this.clock)
  since = (began: number, id: number) => (this.left.get(id) ?? 0) > began

  /** Of the records that a request brought, those that have not left since it began. */
  present = <Entry extends { id: number }>(records: Entry[], began: number) =>
    records.filter(({ id }) => !this.since(began, id))
}
