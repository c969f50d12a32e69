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

// The field without which a task of each type can't be done.
const MATERIAL = { CheckMessage: 'msgid', SearchTerm: 'terms', PhotoRotate: 'photos', Facebook: 'facebook' }

export class MicroVolunteeringAPI extends BaseAPI {
  /** Resolves to nothing when there is nothing to do. */
  async challenge(query: { types: TaskType[] }) {
    const { microvolunteering: task } = await this.$get<{ microvolunteering?: Task }>(
      '/microvolunteering',
      query,
    )
    return task && Reflect.get(task, MATERIAL[task.type]) ? task : undefined
  }

  async response(answer: TaskAnswer) {
    await this.$postOnce('/microvolunteering', answer)
  }

  async fetch(query: AnswersQuery) {
    return listOf<MicroVolunteering>(await this.$get('/microvolunteering', query), 'microvolunteerings')
  }
}
