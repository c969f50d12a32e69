/*
 * Fetches things to share, and records whether each was shared or hidden. Ordinary actions are
 * named by `id` and `uid`, popular posts by `groupid` and `msgid`, and each kind has its own pair
 * of action names.
 */
import type { PopularPost, SocialAction } from '@/records/publicity'
import { BaseAPI } from './BaseAPI'
import { optionalListOf, withDefaults } from './payload'

/** Something to share, and the page to share it on. */
export interface SocialShare {
  id: number
  uid: number
}

export interface PopularShare {
  groupid: number
  msgid: number
}

export class SocialActionsAPI extends BaseAPI {
  async fetch(query: { reviewed: 0 }) {
    const answer = await this.$get<{ popularposts?: PopularPost[] }>('/socialactions', query)
    const actions = optionalListOf<SocialAction>(answer, 'socialactions')
    // The spread comes first so that the completed list replaces the raw one. `popularposts`
    // passes through as it came and may be absent.
    return { ...answer, socialactions: actions.map((action) => withDefaults(action, { uids: [] })) }
  }

  async share({ id, uid }: SocialShare) {
    await this.$postOnce('/socialactions', { id, uid, action: 'Do' })
  }

  async hide({ id, uid }: SocialShare) {
    await this.$post('/socialactions', { id, uid, action: 'Hide' })
  }

  async sharePopularPost({ groupid, msgid }: PopularShare) {
    await this.$postOnce('/socialactions', { groupid, msgid, action: 'DoPopular' })
  }

  async hidePopularPost({ groupid, msgid }: PopularShare) {
    await this.$post('/socialactions', { groupid, msgid, action: 'HidePopular' })
  }
}
