import { ref } from 'vue'

/** For buttons that exclude each other, such as Approve and Delete: while one's step runs, no other starts. */
export function useOneAtATime() {
  const busy = ref(false)

  /** Resolves to the step's result, or to false when it was not started. */
  async function run<Result>(step: () => Promise<Result>): Promise<Result | false> {
    if (busy.value) return false
    busy.value = true
    try {
      return await step()
    } finally {
      busy.value = false
    }
  }

  return { busy, run }
}
