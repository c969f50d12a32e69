import { ref, shallowRef } from 'vue'
import type { TaskAnswer } from '@/records/microvolunteering'
import { useMicrovolunteeringStore } from '@/store/microvolunteering'
import { useMicroVolunteering, type ReadyTask } from './useMicroVolunteering'

export const TASKS_PER_RUN = 5

/** One run of tasks. `finish` is called after the last one, or when the server has no more. */
export function useTaskRun(first: ReadyTask, finish: () => void) {
  const store = useMicrovolunteeringStore()
  const { fetchTask } = useMicroVolunteering()

  /** A task goes as soon as it is answered, so that it can't be answered twice. */
  const task = shallowRef<ReadyTask | null>(first)
  const done = ref(0)
  const loadFailure = shallowRef<unknown>()
  let sending = false

  async function loadNext() {
    task.value = null
    loadFailure.value = undefined
    try {
      if (done.value < TASKS_PER_RUN) task.value = await fetchTask()
      if (!task.value) finish()
    } catch (error) {
      loadFailure.value = error
    }
  }

  /** Sends the answer, if there is one to send, and goes on. Resolves to false while another is on its way. */
  async function complete(answer?: TaskAnswer, { counts = true } = {}) {
    if (sending || !task.value) return false
    if (answer) {
      sending = true
      await store.respond(answer).finally(() => (sending = false))
    }
    if (counts) done.value++
    void loadNext()
    return true
  }

  return { task, done, loadFailure, loadNext, complete }
}
