import { defineStore } from 'pinia'
import type { AnswersQuery } from '@/api/MicroVolunteeringAPI'
import type { MicroVolunteering, TaskAnswer, TaskType } from '@/records/microvolunteering'
import { beginRequest, keepOnly, type Cache } from './helpers/cache'
import { LatestRequest } from './helpers/LatestRequest'

const lists = new LatestRequest()

/** Small tasks for members, and their answers for the moderators of a group. */
export const useMicrovolunteeringStore = defineStore('microvolunteering', {
  state: () => ({ list: {} as Cache<MicroVolunteering> }),

  actions: {
    /** Resolves to the next task, or to nothing when there is none. */
    challenge(query: { types: TaskType[] }) {
      return this.$api.microvolunteering.challenge(query)
    },

    async respond(answer: TaskAnswer) {
      await this.$api.microvolunteering.response(answer)
    },

    /** The answers of one group take the place of another's. */
    async fetch(query: AnswersQuery) {
      const began = beginRequest()
      await lists.run(this.$api.microvolunteering.fetch(query), (answers) =>
        keepOnly(this.list, answers, began),
      )
    },
  },
})
