import { useIntervalFn } from '@vueuse/core'
import { dequal } from 'dequal/lite'
import {
  computed,
  onScopeDispose,
  reactive,
  shallowReactive,
  shallowRef,
  toValue,
  watch,
  type MaybeRefOrGetter,
} from 'vue'
import { connected } from '@/api/connection'
import type { Context, Page } from '@/records/common'
import { RequestCounter } from '@/store/helpers/RequestCounter'
import { logFailure } from '@/utils/logFailure'
import { useReadAgain } from './useReadAgain'
import { useMe } from './useMe'
import { useShown } from './useShown'

interface PageQuery {
  context: Context | null
  limit: number
}

interface Options<Entry, Query> {
  /** The list's filters. It starts anew when their values change. */
  query?: () => Query
  fetch: (query: Query & PageQuery) => Promise<Page<Entry>>
  /** Reads a record from its store, so that the list follows changes and drops what has left. */
  get?: (id: number) => Entry | undefined
  /** A record that fails this leaves the list. */
  belongs?: (record: Entry) => boolean
  /** How much work waits. While there is some, the list looks for new records; after a break it is read again. */
  count?: () => number
  limit?: MaybeRefOrGetter<number>
  /** The list is the same for everybody, so its cards stay when a visitor signs in. */
  keepOnSignIn?: boolean
}

/** What `PagedList` needs of a list. */
export interface ListSource<Entry> {
  /** In the order of the pages. */
  readonly records: Entry[]
  readonly ended: boolean
  /** Changes whenever a page has come or the list has started anew. */
  readonly version: number
  readonly failure?: unknown
  /** How many new records wait for `showNew`. */
  readonly newCount?: number
  /** Takes the ids of the records whose cards are in use. */
  readonly inUse?: Set<unknown>
  loadMore: () => unknown
  showNew?: () => void
}

const LOAD_ALL_LIMIT = 1000
const MAX_NEW_PAGES = 5
const CHECK_INTERVAL_MS = 30_000

/** A list that is fetched a page at a time, newest first. `PagedList` shows it and asks for the pages. */
export function usePagedList<Entry extends { id: number }, Query extends object = object>(
  options: Options<Entry, Query>,
) {
  const { query = () => ({}) as Query, get, belongs = () => true, count, limit = 20 } = options
  const requests = new RequestCounter()
  const shown = useShown()

  const listed = shallowRef<Entry[]>([])
  // New records are held back, so that nothing moves under a finger.
  const arrived = shallowRef<Entry[]>([])
  const ended = shallowRef(false)
  const version = shallowRef(0)
  const failure = shallowRef<unknown>()
  const inUse = shallowReactive(new Set<unknown>())
  let context: Context | null = null
  let hasGap = false
  let loading: Promise<void> | undefined

  const current = (entries: Entry[]) =>
    entries.flatMap((entry) => (get ? (get(entry.id) ?? []) : entry)).filter(belongs)
  const records = computed(() => current(listed.value))
  const newCount = computed(() => current(arrived.value).length)
  const fetchPage = async (page: PageQuery) => options.fetch({ ...query(), ...page })

  function append(page: Page<Entry>) {
    listed.value = unique([...listed.value, ...current(page.records)])
    arrived.value = without(arrived.value, listed.value)
    context = page.context
    ended.value = !context
    version.value++
  }

  function restart() {
    requests.next()
    listed.value = []
    arrived.value = []
    ended.value = hasGap = false
    failure.value = loading = undefined
    context = null
    version.value++
  }

  async function loadPage() {
    const request = requests.now()
    failure.value = undefined
    try {
      const page = await fetchPage({ context, limit: toValue(limit) })
      if (!requests.isStale(request)) append(page)
    } catch (error) {
      if (!requests.isStale(request)) failure.value = error
    }
    if (!requests.isStale(request)) loading = undefined
  }

  /** Loads the next page, or tries again after a failure. */
  async function loadMore() {
    if (!ended.value) await (loading ??= loadPage())
  }

  /** Lists everything as the server now has it. If that fails, it rejects and leaves the list as it was. */
  async function loadAll() {
    const request = requests.now()
    const all: Page<Entry> = { records: [], context: null }
    do {
      const page = await fetchPage({ context: all.context, limit: LOAD_ALL_LIMIT })
      if (requests.isStale(request)) return
      all.records.push(...page.records)
      all.context = page.context
    } while (all.context)
    restart()
    append(all)
  }

  /** Reads from the newest record on. `wanted` says how many records the next request should bring. */
  async function readNewest(wanted: (read: Entry[]) => number | Promise<number>) {
    const request = requests.now()
    const read: Entry[] = []
    let from: Context | null = null
    let limit = await wanted(read)
    do {
      const page: Page<Entry> = await fetchPage({ context: from, limit })
      read.push(...page.records)
      from = page.context
      limit = from ? await wanted(read) : 0
      if (requests.isStale(request)) return
    } while (limit > 0)
    return { read, from }
  }

  /** Reads from the newest record until it meets a known one, and further while the count says that some are missing. */
  async function checkForNew() {
    await loading
    // A list that has not begun gets the newest with its first page.
    if (!context && !ended.value) return
    const known = idsOf([...listed.value, ...arrived.value])
    const lastKnown = (read: Entry[]) => read.findLastIndex(({ id }) => known.has(id))
    let next: Promise<Page<Entry>> | undefined
    const newest = await readNewest(async (read) => {
      // Others may have dealt with all that is listed. Then what the next page begins with isn't new, nor what follows.
      if (read.length && lastKnown(read) < 0 && context) {
        next ??= fetchPage({ context, limit: 1 })
        for (const { id } of (await next).records) known.add(id)
      }
      const someMissing = ended.value && new Set([...known, ...idsOf(read)]).size < (count?.() ?? 0)
      const isEnough = (lastKnown(read) >= 0 && !someMissing) || read.length >= MAX_NEW_PAGES * toValue(limit)
      return isEnough ? 0 : toValue(limit)
    })
    if (!newest) return
    const { read, from } = newest
    const last = lastKnown(read)
    hasGap ||= !!from && last < 0
    // What follows the last known record comes with the next page, if there is one to come.
    const found = ended.value || last < 0 ? read : read.slice(0, last)
    const ids = idsOf(read)
    // What should have come before the last record that was read, and didn't, has left meanwhile.
    const reached = from
      ? [...arrived.value, ...listed.value].findLastIndex(({ id }) => ids.has(id))
      : Infinity
    const waiting = arrived.value.filter(({ id }, index) => ids.has(id) || index > reached)
    arrived.value = without(unique([...found, ...waiting]), listed.value)
  }

  /**
   * Reads again as much as is listed, and then changes the list in one step: what has left goes unless its card is in
   * use, and what is new is held back. If that fails, it rejects and leaves the list as it was.
   */
  async function refresh() {
    while (loading) await loading
    if (!context && !ended.value) return
    const reading = readAgain()
    // The next page waits for it.
    loading = reading.catch(() => {})
    await reading
  }

  async function readAgain() {
    const request = requests.now()
    const before = new Map(listed.value.map((entry) => [entry.id, entry]))
    // A list that had ended is read to its end.
    const size = before.size + (ended.value ? 1 : 0)
    const expected = Math.max(size + arrived.value.length, toValue(limit))
    const lastListed = (read: Entry[]) => read.findLastIndex(({ id }) => before.has(id))
    const newAbove = (read: Entry[]) =>
      read.slice(0, lastListed(read) + 1).filter(({ id }) => !before.has(id))

    try {
      const newest = await readNewest((read) => {
        if (!read.length) return expected
        // Until a listed record comes, all that was listed may have left, or stand below very many new ones.
        if (before.size && lastListed(read) < 0) return MAX_NEW_PAGES * expected - read.length
        return size + newAbove(read).length - read.length
      })
      if (!newest) return
      const above = newAbove(newest.read)
      // An unchanged record stays the same object, so that its card isn't drawn anew.
      const present = current(without(newest.read, above)).map((entry) => {
        const old = before.get(entry.id)
        return old && dequal(old, entry) ? old : entry
      })
      const ids = idsOf(present)
      const staying = listed.value.filter(({ id }) => ids.has(id) || inUse.has(id) || !before.has(id))
      listed.value = unique([...staying, ...present])
      arrived.value = without(above, listed.value)
      hasGap = false
      failure.value = undefined
      context = newest.from
      ended.value = !context
    } finally {
      if (!requests.isStale(request)) {
        loading = undefined
        version.value++
      }
    }
  }

  /** Puts records at the start of the list, such as one that the user has just written. */
  function add(...entries: Entry[]) {
    listed.value = unique([...entries, ...listed.value])
    arrived.value = without(arrived.value, entries)
  }

  const showNew = () => (hasGap ? restart() : add(...current(arrived.value)))

  // A record that comes back after it has left is new, and does not return to its old place.
  watch(records, (remaining) => {
    if (remaining.length < listed.value.length) listed.value = remaining
  })
  watch(query, (now, before) => dequal(now, before) || restart())
  const { myid, loggedIn } = useMe()
  watch(myid, (_, before) => (before || !options.keepOnSignIn) && restart())
  // Retry a page that failed because the sign-in had expired.
  watch(loggedIn, () => loggedIn.value && failure.value && loadMore())
  onScopeDispose(requests.next)

  watch(shown, () => shown.value && refresh().catch(logFailure('List not read again')))
  // While somebody was away, others may have dealt with what waits here.
  useReadAgain(() => (failure.value ? loadMore() : refresh()), {
    always: () => !!count || !!failure.value,
    first: true,
  })

  if (count) {
    const check = () => checkForNew().catch(logFailure('Not checked for new records'))
    watch(count, (now, before) => now > before && check())
    // One record that comes while another goes leaves the count as it was.
    const isSeen = () => shown.value && !document.hidden && connected.value
    useIntervalFn(() => count() && isSeen() && check(), CHECK_INTERVAL_MS)
    watch(
      () => records.value.length,
      (length) => !length && ended.value && count() && check(),
    )
  }

  return reactive({
    records,
    ended,
    version,
    failure,
    newCount,
    loadMore,
    loadAll,
    refresh,
    inUse,
    restart,
    checkForNew,
    showNew,
    add,
  })
}

const idsOf = (entries: { id: number }[]) => new Set(entries.map(({ id }) => id))

const unique = <Entry extends { id: number }>(entries: Entry[]) => [
  ...new Map(entries.map((entry) => [entry.id, entry])).values(),
]

function without<Entry extends { id: number }>(entries: Entry[], others: Entry[]) {
  const ids = idsOf(others)
  return entries.filter(({ id }) => !ids.has(id))
}
