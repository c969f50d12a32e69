import { defineStore } from 'pinia'
import type { PopularShare, SocialShare } from '@/api/SocialActionsAPI'
import type { PopularPost, SocialAction } from '@/records/publicity'
import { beginRequest, drop, keepOnly, type Cache } from './helpers/cache'
import { LatestRequest } from './helpers/LatestRequest'
import { sendChange } from './helpers/sendChange'
import { unlessMade } from './helpers/unlessMade'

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

    share(share: SocialShare) {
      return this.sendToPage(share, this.$api.socialactions.share(share))
    },

    hide(share: SocialShare) {
      return this.sendToPage(share, this.$api.socialactions.hide(share))
    },

    // A card shows which pages are done, so the item stays until the next visit.
    sendToPage({ id, uid }: SocialShare, request: Promise<unknown>) {
      const apply = () => (this.actioned[id] = [...(this.actioned[id] ?? []), uid])
      return this.send(request, apply, () => !!this.list[id]?.uids.includes(uid))
    },

    sharePopularPost(share: PopularShare) {
      return this.decide(share, this.$api.socialactions.sharePopularPost(share))
    },

    hidePopularPost(share: PopularShare) {
      return this.decide(share, this.$api.socialactions.hidePopularPost(share))
    },

    /** Reads on which pages an item may still be shared. Where colleagues have decided, it counts as done. */
    async readPages(id: number) {
      const { socialactions } = await this.$api.socialactions.fetch({ reviewed: 0 })
      const open = socialactions.find((item) => item.id === id)?.uids ?? []
      const closed = this.list[id]?.uids.filter((uid) => !open.includes(uid)) ?? []
      this.actioned[id] = [...new Set([...(this.actioned[id] ?? []), ...closed])]
    },

    decide({ groupid, msgid }: PopularShare, request: Promise<unknown>) {
      const find = () =>
        Object.values(this.popularposts).find((post) => post.groupid === groupid && post.msgid === msgid)
      const apply = () => drop(this.popularposts, find()?.id ?? 0)
      return this.send(request, apply, () => !!find())
    },

    /** `isOffered` tells whether the server still asks for this decision. */
    async send(request: Promise<unknown>, apply: () => unknown, isOffered: () => boolean) {
      const reread = () => this.fetch({ reviewed: 0 })
      const change = sendChange(request, { apply, reread, showsAll: true })
      await unlessMade(change, (isLost) => isLost && !isOffered())
    },
  },
})
