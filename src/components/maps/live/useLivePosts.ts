/*
 * Polls once a second. When no post is waiting it fetches, gives the unseen posts a due time, and
 * then moves those that are due to the end of `shown`. A post counts as seen only once it shows,
 * so one left out of a replay can still come in with a later fetch.
 */
import { shallowRef } from 'vue'
import { useApi } from '@/api'
import { usePoll } from '@/composables/usePoll'
import type { RecentPost } from '@/records/activity'
import { pointOf } from '@/utils/areas'
import { timeOf } from '@/utils/compareTimes'

const TICK_MS = 1000
const FETCH_PAUSE_MS = 10_000
/** Posts that arrived later than this after the oldest wait for the next replay. */
const REPLAY_MS = 5 * 60 * 1000
const MAX_SHOWN = 20

/** Replays the latest posts at the pace at which they arrived, and fetches more when they have run out. */
export function useLivePosts() {
  const api = useApi()
  /** Oldest first. */
  const shown = shallowRef<RecentPost[]>([])
  const error = shallowRef<unknown>()
  const seen = new Set<number>()
  let waiting: { post: RecentPost; due: number }[] = []
  let nextFetch = 0

  function schedule(posts: RecentPost[]) {
    const unseen = posts
      .map((post) => ({ post, time: timeOf(post.message.arrival) }))
      .filter(({ post, time }) => !seen.has(post.id) && time && pointOf(post.group))
      .sort((a, b) => a.time - b.time)
    const origin = unseen[0]?.time ?? 0
    const now = Date.now()
    // Arrivals at 0, 30 and 400 seconds become due now and in 30 seconds, while the third gets no
    // place in this replay.
    waiting = unseen
      .filter(({ time }) => time - origin < REPLAY_MS)
      .map(({ post, time }) => ({ post, due: now + time - origin }))
  }

  async function fetchPosts() {
    // Set before the request, so that the poll also waits ten seconds after a failed one.
    nextFetch = Date.now() + FETCH_PAUSE_MS
    try {
      schedule(await api.activity.fetch())
      error.value = undefined
    } catch (failure) {
      error.value = failure
    }
  }

  usePoll(async () => {
    if (!waiting.length && Date.now() >= nextFetch) await fetchPosts()
    const arrived = waiting.filter(({ due }) => due <= Date.now()).map(({ post }) => post)
    if (!arrived.length) return
    // `waiting` is in order of `due`, so the posts that have arrived are its first ones.
    waiting = waiting.slice(arrived.length)
    for (const { id } of arrived) seen.add(id)
    // A new array, because a `shallowRef` doesn't notice a change inside the old one.
    shown.value = [...shown.value, ...arrived].slice(-MAX_SHOWN)
  }, TICK_MS)

  return { shown, error, retry: fetchPosts }
}
