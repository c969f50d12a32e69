import { ref } from 'vue'
import { explain, SupersededError } from '@/api/errors'
import { logFailure } from '@/utils/logFailure'

/** Keeps the reason why a change failed, to be shown beside its control instead of in a toast. */
export function useFailure(describe: (error: unknown) => string = explain) {
  const failure = ref('')

  /** Resolves to whether the step succeeded. A step that resolves to false has done nothing. */
  async function attempt(step: () => unknown): Promise<boolean> {
    failure.value = ''
    try {
      return (await step()) !== false
    } catch (error) {
      logFailure('Change failed')(error)
      if (!(error instanceof SupersededError)) failure.value = describe(error)
      return false
    }
  }

  return { failure, attempt }
}
