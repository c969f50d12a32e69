import type { HandOver } from '@/records/activity'
import type { Context } from '@/records/common'
import type { BoundingBox } from '@/records/group'
import { BaseAPI } from './BaseAPI'

export class VisualiseAPI extends BaseAPI {
  /** What has lately changed hands within a part of the map. */
  fetch(query: BoundingBox & { context?: Context | null }) {
    return this.$get<{ list: HandOver[]; context?: Context }>('/visualise', query)
  }
}
