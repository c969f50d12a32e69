import { computed, shallowRef, watch } from 'vue'
import { isRefusal, SupersededError } from '@/api/errors'
import { RequestCounter } from '@/store/helpers/RequestCounter'
import { logFailure } from '@/utils/logFailure'
import { useReadAgain } from './useReadAgain'
import { useMe } from './useMe'
import { useShown } from './useShown'

export interface Load<Data> {
  /** `idle` without a source; `missing` when the server says that there is no such thing for this person. */
  readonly status: 'idle' | 'loading' | 'ready' | 'missing' | 'failed'
  /** Only while `ready`, and never that of an earlier source. */
  readonly data: Data | undefined
  /** Why the last request failed. After a failed refresh the status stays `ready`. */
  readonly error: unknown
  /** Asks again. Content that is on show stays meanwhile. Never rejects. */
  reload: () => Promise<void>
}

type NoSource = undefined | null | false

/**
 * Loads something for `LoadState` to show: at once, and again when the source (compared by value) or the
 * signed-in person changes. Late answers are dropped. `fetch` resolves to `null` for what isn't there.
 *
 *     const team = useLoad(() => props.id, (id) => api.team.fetch({ id }))
 */
export function useLoad<Data>(fetch: () => Promise<Data | null>): Load<Data>
export function useLoad<Source, Data>(
  source: () => Source | NoSource,
  fetch: (source: Source) => Promise<Data | null>,
): Load<Data>
/** For what `fetch` puts into a store: `cached` reads it there, so it shows at once and follows changes. */
export function useLoad<Source, Data>(
  source: () => Source | NoSource,
  fetch: (source: Source) => Promise<unknown>,
  options: { cached: (source: Source) => Data | undefined },
): Load<Data>
export function useLoad(
  first: () => unknown,
  second?: (source: unknown) => Promise<unknown>,
  { cached }: { cached?: (source: unknown) => unknown } = {},
): Load<unknown> {
  const source = computed(second ? first : () => true)
  const fetch: (source: unknown) => unknown = second ?? first
  const hasSource = computed(() => (source.value ?? false) !== false)
  const { myid, loggedIn, suspended } = useMe()

  const shown = useShown()
  const requests = new RequestCounter()
  const waiting = shallowRef(false)
  const error = shallowRef<unknown>()
  /** The server's latest result for this source. */
  const answer = shallowRef<{ value: unknown } | 'missing'>()

  async function reload() {
    const request = requests.next()
    error.value = undefined
    waiting.value = hasSource.value
    if (!hasSource.value) return
    try {
      const value = await fetch(source.value)
      if (requests.isStale(request)) return
      answer.value = value === null ? 'missing' : { value }
    } catch (failure) {
      if (requests.isStale(request)) return
      // This joined a request that had left before the person changed.
      if (failure instanceof SupersededError && !suspended.value) return reload()
      logFailure('Loading failed')(failure)
      error.value = failure
      if (isRefusal(failure)) answer.value = 'missing'
    }
    waiting.value = false
  }

  watch(
    [() => JSON.stringify([source.value]), myid, loggedIn],
    ([key, person], [oldKey, oldPerson]) => {
      // Signing in, as a visitor or after an expired sign-in, keeps what is on show and what is typed in it.
      const startAnew = key !== oldKey || (oldPerson && person !== oldPerson)
      if (startAnew) answer.value = undefined
      if ((startAnew || loggedIn.value) && shown.value) void reload()
    },
    { immediate: true },
  )

  watch(shown, () => shown.value && reload())
  useReadAgain(reload, { always: () => !!error.value && !isRefusal(error.value) })

  const content = computed(() => {
    if (!hasSource.value || answer.value === 'missing') return undefined
    if (!cached) return answer.value
    const value = cached(source.value)
    return value === undefined ? undefined : { value }
  })

  const status = computed(() => {
    if (!hasSource.value) return 'idle'
    if (content.value) return 'ready'
    if (waiting.value) return 'loading'
    return error.value && !isRefusal(error.value) ? 'failed' : 'missing'
  })

  // Getters, because `reactive` would make large data deeply reactive.
  return {
    get status() {
      return status.value
    },
    get data() {
      return content.value?.value
    },
    get error() {
      return error.value
    },
    reload,
  }
}
