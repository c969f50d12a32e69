import { defineStore } from 'pinia'
import type { PopularShare, SocialShare } from '@/api/SocialActionsAPI'
import type { PopularPost, SocialAction } from '@/records/publicity'
import { beginRequest, drop, keepOnly, type Cache } from './cache'
import { LatestRequest } from './LatestRequest'
import { sendChange } from './sendChange'

interface PublicityState {
  list: Cache<SocialAction>
  popularposts: Cache<PopularPost>
  /** For each item, the pages on which it has been shared or hidden during this visit. */
  actioned: Cache<number[]>
}

const lists = new LatestRequest()

/** What groups can share on their pages elsewhere. */
export const usePublicityStore = defineStore('publicity', {
  state: (): PublicityState => ({ list: {}, popularposts: {}, actioned: {} }),

  saved: () => ({}),

  actions: {
    async fetch(query: { reviewed: 0 }) {
      const began = beginRequest()
      await lists.run(this.$api.socialactions.fetch(query), ({ socialactions, popularposts }) => {
        keepOnly(this.list, socialactions, began)
        keepOnly(this.popularposts, popularposts ?? [], began)
      })
    },

    clear() {
      lists.cancel()
      this.list = {}
      this.popularposts = {}
      this.actioned = {}
    },

    // A card shows which pages are done, so the item stays until the next visit.
    async share(share: SocialShare) {
      await this.send(this.$api.socialactions.share(share), () => this.markActioned(share))
    },

    async hide(share: SocialShare) {
      await this.send(this.$api.socialactions.hide(share), () => this.markActioned(share))
    },

    markActioned({ id, uid }: SocialShare) {
      this.actioned[id] = [...(this.actioned[id] ?? []), uid]
    },

    async sharePopularPost(share: PopularShare) {
      await this.send(this.$api.socialactions.sharePopularPost(share), () => this.dropPopularPost(share))
    },

    async hidePopularPost(share: PopularShare) {
      await this.send(this.$api.socialactions.hidePopularPost(share), () => this.dropPopularPost(share))
    },

    send(request: Promise<unknown>, apply: () => void) {
      return sendChange(request, { apply, reread: () => this.fetch({ reviewed: 0 }), isComplete: true })
    },

    dropPopularPost({ groupid, msgid }: PopularShare) {
      const done = Object.values(this.popularposts).find(
        (post) => post.groupid === groupid && post.msgid === msgid,
      )
      if (done) drop(this.popularposts, done.id)
    },
  },
})
