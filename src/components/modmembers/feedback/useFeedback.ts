/*
 * Keeps two lists for one community: the feedback under the chosen filter, and the ratings, which
 * have no request of their own but are taken from the feedback's first page. Another community
 * empties the ratings until its own first page is there. Marking everything reads the entries
 * afresh, sends the marks a few at a time and then starts both lists over.
 */
import { reactive, ref, toRef, watch, type Ref } from 'vue'
import type { FeedbackFilter } from '@/api/MembershipsAPI'
import { useMe } from '@/composables/useMe'
import { usePagedList, type ListSource } from '@/composables/usePagedList'
import type { Feedback, Rating } from '@/records/member'
import { useFeedbackStore } from '@/store/feedback'
import { useUserStore } from '@/store/user'
import { timeOf } from '@/utils/compareTimes'
import { latestFirst } from '@/utils/latestFirst'
import { runPooled } from '@/utils/runPooled'

// The entries are small, and the tabs show how many there are.
const LIMIT = 1000
const MARKS_AT_ONCE = 6

/**
 * Feedback without a `happiness` counts as Fine, and a comment of mere spaces as none.
 */
const filterMatch = ({ comments, happiness }: Feedback, filter: FeedbackFilter) =>
  filter === 'Comments' ? !!String(comments ?? '').trim() : (happiness || 'Fine') === filter

/** Members' feedback, and the ratings that the server sends along with its first page. */
export function useFeedback(groupid: Ref<number | null>, filter: Ref<FeedbackFilter>) {
  const store = useFeedbackStore()
  const users = useUserStore()
  const { fetchMe } = useMe()
  const rated = ref<Rating[]>()
  // Until a first page has been read, no time is too late to count as having been there.
  let readAt = Infinity

  const feedback = usePagedList({
    query: () => ({ groupid: groupid.value, filter: filter.value }),
    async fetch(query) {
      const began = Date.now()
      const page = await store.fetch({ ...query, summary: false })
      // The time from before the request is kept, so an entry that arrives while it runs counts as
      // new unless it is listed.
      if (!query.context) readAt = began
      // An answer that comes after a change of community must not fill the ratings of the new one.
      if (!query.context && query.groupid === groupid.value)
        rated.value = latestFirst(page.ratings, 'timestamp')
      return { records: latestFirst(page.records, 'timestamp'), context: page.context }
    },
    get: store.get,
    belongs: (entry) => filterMatch(entry, filter.value),
    limit: LIMIT,
  })

  // Loading more and failing are the feedback's. A failure shows here only while there are no
  // ratings, as a later page brings none.
  const ratings: ListSource<Rating> = reactive({
    records: toRef(() => rated.value ?? []),
    ended: toRef(() => !!rated.value),
    failure: toRef(() => (rated.value ? undefined : feedback.failure)),
    version: toRef(() => feedback.version),
    loadMore: feedback.loadMore,
  })
  watch(groupid, () => (rated.value = undefined))

  /** Marks what the other filters list too, but nothing that has come since the page was read. */
  async function markAll() {
    const page = await store.fetch({ groupid: groupid.value, summary: false, limit: LIMIT })
    // An entry on the screen counts even if its time is later than the reading, for instance when
    // the clocks differ.
    const wasThere = (one: Feedback | Rating, listed: { id: number }[]) =>
      timeOf(one.timestamp) < readAt || listed.some(({ id }) => id === one.id)
    const entries = page.records.filter((one) => !one.reviewed && wasThere(one, feedback.records))
    const thumbs = page.ratings.filter((one) => one.reviewrequired && wasThere(one, ratings.records))
    const marks = [
      ...entries.map(
        (entry) => () =>
          store.happinessReviewed({
            userid: entry.fromuser,
            groupid: entry.groupid,
            happinessid: entry.id,
          }),
      ),
      ...thumbs.map((rating) => () => users.ratingReviewed(rating)),
    ]
    try {
      await runPooled(marks, MARKS_AT_ONCE)
    } finally {
      // This runs after a failure too, since some of the marks may have gone through.
      void fetchMe(['work'])
      rated.value = undefined
      feedback.restart()
    }
  }

  async function markRating(rating: Rating) {
    // The flag falls only once the server has agreed; if it refuses, the rating still asks for a
    // review.
    await users.ratingReviewed(rating)
    rating.reviewrequired = false
  }

  return { feedback, ratings, markAll, markRating }
}
