import axios from 'axios'
import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { encodeQuery } from '@/utils/encodeQuery'

export interface Suggestion {
  id: number | string
  name: string
}

export interface SuggestionService<Entry extends Suggestion> {
  /** A list in memory to suggest from, instead of a service at `url`. */
  items?: Entry[]
  url?: string
  /** The query key of the typed text. */
  param?: string
  customParams?: Record<string, unknown>
  /** The fewest characters that are worth asking for. */
  min?: number
  /** Turns the service's answer into the list. */
  process?: (answer: never) => Entry[]
}

/** The text at a dotted path into an entry. */
export const textAt = (entry: object, path: string) =>
  String(path.split('.').reduce<unknown>((value, field) => Object(value)[field], entry) ?? '')

const TIMEOUT_MS = 15_000

/** Fetches suggestions for a text. A new request cancels the previous one. */
export function useSuggestions<Entry extends Suggestion>(service: SuggestionService<Entry>) {
  const fetched = shallowRef<Entry[]>([])
  const filter = ref('')
  const entries = computed(
    () => service.items?.filter(({ name }) => name.toLowerCase().includes(filter.value)) ?? fetched.value,
  )
  const busy = ref(false)
  const failed = ref(false)
  let request: AbortController | undefined

  function drop() {
    request?.abort()
    busy.value = false
  }
  onScopeDispose(drop)

  /** Resolves to the list, or to nothing when the text is too short or the request is stale or fails. */
  async function ask(text: string): Promise<Entry[] | undefined> {
    drop()
    failed.value = false
    if (text.length < (service.min ?? 0)) return undefined

    if (service.items) {
      filter.value = text.toLowerCase()
      return entries.value
    }

    const { signal } = (request = new AbortController())
    const query = encodeQuery({ [service.param ?? 'q']: text.trim(), ...service.customParams })
    busy.value = true
    try {
      const { data } = await axios.get(`${service.url}?${query}`, { signal, timeout: TIMEOUT_MS })
      fetched.value = service.process?.(data as never) ?? []
      return entries.value
    } catch (error) {
      if (signal.aborted) return undefined
      console.log('Autocomplete failed with', axios.isAxiosError(error) ? error.response?.status : error)
      failed.value = true
    } finally {
      if (!signal.aborted) busy.value = false
    }
  }

  return { entries, busy, failed, ask, drop }
}
