import { useIntervalFn } from '@vueuse/core'
import { dequal } from 'dequal/lite'
import { computed, onScopeDispose, reactive, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import type { Context, Page } from '@/records/common'
import { RequestCounter } from '@/store/cache'
import { logFailure } from '@/utils/logFailure'
import { useMe } from './useMe'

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
  /** How much work waits. While there is some, the list looks for new records. */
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

  const listed = shallowRef<Entry[]>([])
  // New records are held back, so that nothing moves under a finger.
  const arrived = shallowRef<Entry[]>([])
  const ended = shallowRef(false)
  const version = shallowRef(0)
  const failure = shallowRef<unknown>()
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

  /** Reads from the newest record until it meets a known one, and further while the count says that some are missing. */
  async function checkForNew() {
    await loading
    // A list that has not begun gets the newest with its first page.
    if (!context && !ended.value) return
    const request = requests.now()
    const known = idsOf([...listed.value, ...arrived.value])
    const read: Entry[] = []
    let from: Context | null = null
    let lastKnown = -1
    for (let pages = 0; pages < MAX_NEW_PAGES; pages++) {
      const page: Page<Entry> = await fetchPage({ context: from, limit: toValue(limit) })
      if (requests.isStale(request)) return
      read.push(...page.records)
      from = page.context
      lastKnown = read.findLastIndex(({ id }) => known.has(id))
      const someMissing = ended.value && new Set([...known, ...idsOf(read)]).size < (count?.() ?? 0)
      if (!from || (lastKnown >= 0 && !someMissing)) break
    }
    hasGap ||= !!from && lastKnown < 0
    // What follows the last known record comes with the next page, if there is one to come.
    const found = ended.value || lastKnown < 0 ? read : read.slice(0, lastKnown)
    arrived.value = without(unique([...found, ...arrived.value]), listed.value)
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

  if (count) {
    const check = () => checkForNew().catch(logFailure('Not checked for new records'))
    watch(count, (now, before) => now > before && check())
    // One record that comes while another goes leaves the count as it was.
    useIntervalFn(() => count() && !document.hidden && check(), CHECK_INTERVAL_MS)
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
