import { computed } from 'vue'
import { useApi, type Api } from '@/api'
import type { MapQuery } from '@/api/MessageAPI'
import { useLoad } from '@/composables/useLoad'
import type { MapMessage } from '@/records/message'
import { logFailure } from '@/utils/logFailure'
import { matchesFilters, type PostFilters } from '../list/usePostFilters'

export interface MapPosts {
  /** Those that pass the filters. While other posts are on their way, the previous ones stay. */
  readonly posts: MapMessage[]
  /** The query that brought them. */
  readonly asked: string | undefined
  /** Whether `posts` is an answer to the search in force, or to no search. */
  readonly fetched: boolean
  readonly loading: boolean
  readonly error: unknown
  reload: () => Promise<void>
}

type IsRight = (posts: MapMessage[]) => boolean

let early: { key: string; answer: Promise<MapMessage[]>; isRight: IsRight } | undefined

/**
 * Asks for the posts that the next map will show, while what it needs besides is still on its way. Once that has come,
 * `isRight` says whether the answer can be shown.
 */
export function fetchEarly(api: Api, query: MapQuery, isRight: IsRight) {
  const answer = api.message.fetchOnMap(query)
  answer.catch(logFailure('Posts not fetched early'))
  early = { key: JSON.stringify(query), answer, isRight }
}

async function takeEarly(query: MapQuery) {
  const taken = early
  early = undefined
  if (taken?.key !== JSON.stringify(query)) return undefined
  const posts = await taken.answer
  return taken.isRight(posts) ? posts : undefined
}

/**
 * Fetches the posts for a map whenever the query or `version` changes. Without a query it waits. The answers
 * hold thousands of posts, so they stay out of the store and its deep reactivity.
 */
export function useMapPosts(
  query: () => MapQuery | undefined,
  filters: PostFilters,
  version?: () => string,
): MapPosts {
  const api = useApi()
  const load = useLoad(
    () => {
      const asked = query()
      return asked && { asked, version: version?.() }
    },
    async (source) => ({
      asked: JSON.stringify(source),
      search: source.asked.search ?? '',
      posts: (await takeEarly(source.asked)) ?? (await api.message.fetchOnMap(source.asked)),
    }),
  )

  const loading = computed(() => load.status === 'idle' || load.status === 'loading')
  const answer = computed<typeof load.data>((previous) => {
    const latest = loading.value ? previous : load.data
    return latest?.search === filters.search ? latest : undefined
  })
  const posts = computed(() => answer.value?.posts.filter(matchesFilters(filters)) ?? [])

  return {
    get posts() {
      return posts.value
    },
    get asked() {
      return answer.value?.asked
    },
    get fetched() {
      return !!answer.value
    },
    get loading() {
      return loading.value
    },
    get error() {
      return load.data ? undefined : load.error
    },
    reload: load.reload,
  }
}
