/*
 * Fetches feedback page by page and caches the records by id, so that marking one as reviewed
 * shows wherever it is read from the store. Ratings are only handed to the caller, not kept.
 */
import { defineStore } from 'pinia'
import type { FeedbackQuery, MembershipKey } from '@/api/MembershipsAPI'
import type { Page } from '@/records/common'
import type { Feedback, Rating } from '@/records/member'
import { beginRequest, change, keep, pageOf, type Cache } from './helpers/cache'

/** What members said when their posts were done with. */
export const useFeedbackStore = defineStore('feedback', {
  state: (): { list: Cache<Feedback> } => ({ list: {} }),

  getters: { get: (state) => (id: number) => state.list[id] },

  actions: {
    /** The thumbs that members gave each other come along with a page. */
    async fetch(query: FeedbackQuery): Promise<Page<Feedback> & { ratings: Rating[] }> {
      // Taken before the request, so that `keep` can tell whether a record has changed since.
      const began = beginRequest()
      const { members, context, ratings } = await this.$api.memberships.fetchFeedback(query)
      const page = pageOf(members, context, query.context)
      keep(this.list, page.records, began)
      return { ...page, ratings: ratings ?? [] }
    },

    // The cached record changes only after the server has accepted, so a rejected call leaves it
    // as it was.
    async happinessReviewed(seen: MembershipKey & { happinessid: number }) {
      await this.$api.memberships.happinessReviewed(seen)
      change(this.list, seen.happinessid, { reviewed: true })
    },
  },
})
