import { ref, shallowRef } from 'vue'
import { useChange } from '@/composables/useChange'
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
  const { run } = useChange({ toast: true })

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

  /** Sends the answer, if there is one to send, and goes on. Resolves to whether it was taken. */
  function complete(answer?: TaskAnswer, { counts = true } = {}) {
    return run(async () => {
      if (!task.value) return false
      if (answer) await store.respond(answer)
      if (counts) done.value++
      void loadNext()
    })
  }

  return { task, done, loadFailure, loadNext, complete }
}
