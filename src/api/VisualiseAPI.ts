/*
 * Asks for the items given within a bounding box and hands back a tidied list beside the context
 * of the answer.
 */
import type { GivenItem } from '@/records/activity'
import type { Context } from '@/records/common'
import type { BoundingBox } from '@/records/group'
import { BaseAPI } from './BaseAPI'
import { listOf, withDefaults } from './payload'

export class VisualiseAPI extends BaseAPI {
  /** What has lately changed hands within a part of the map. */
  async fetch(query: BoundingBox & { context?: Context | null }) {
    const answer = await this.$get<{ context?: Context }>('/visualise', query)
    // Drops items that lack `attachment`, `from` or `to`, so later code can rely on all three.
    const list = listOf<GivenItem>(answer, 'list')
      .filter(({ attachment, from, to }) => attachment && from && to)
      .map((item) => withDefaults(item, { others: [] }))
    return { list, context: answer.context }
  }
}
