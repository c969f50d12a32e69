import type { HandOver } from '@/records/activity'
import type { Context } from '@/records/common'
import type { BoundingBox } from '@/records/group'
import { BaseAPI } from './BaseAPI'
import { withList } from './payload'

export class VisualiseAPI extends BaseAPI {
  /** What has lately changed hands within a part of the map. */
  async fetch(query: BoundingBox & { context?: Context | null }) {
    return withList(await this.$get<{ list: HandOver[]; context?: Context }>('/visualise', query), 'list')
  }
}
