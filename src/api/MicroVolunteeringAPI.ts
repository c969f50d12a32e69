import type { MicroVolunteering, Task, TaskAnswer, TaskType } from '@/records/microvolunteering'
import { BaseAPI } from './BaseAPI'
import { listOf } from './payload'

/** What a group's members have answered lately. */
export interface AnswersQuery {
  list: true
  groupid: number
  limit?: number
  /** The first day, as YYYY-MM-DD. */
  start?: string
}

export class MicroVolunteeringAPI extends BaseAPI {
  /** Resolves to nothing when there is nothing to do. */
  async challenge(query: { types: TaskType[] }) {
    return (await this.$get<{ microvolunteering?: Task }>('/microvolunteering', query)).microvolunteering
  }

  async response(answer: TaskAnswer) {
    await this.$postOnce('/microvolunteering', answer)
  }

  async fetch(query: AnswersQuery) {
    return listOf<MicroVolunteering>(await this.$get('/microvolunteering', query), 'microvolunteerings')
  }
}
