import { tryOnScopeDispose } from '@vueuse/core'
import { shallowRef } from 'vue'

export interface Question {
  title?: string
  /** A list makes one paragraph of each text. */
  message?: string | string[]
}

interface Asked extends Question {
  answer: (yes: boolean) => void
}

/** The question on show. `App` holds the one dialog that asks it. */
export const asked = shallowRef<Asked>()

/** For steps that need a yes first: `if (await confirm({ title: 'Delete this post?' })) ...` */
export function useConfirm() {
  let mine: Asked | undefined

  // A question means nothing once the screen that asks it has gone.
  tryOnScopeDispose(() => mine?.answer(false))

  function confirm(question: Question = {}): Promise<boolean> {
    asked.value?.answer(false)
    return new Promise((resolve) => {
      const next: Asked = {
        ...question,
        answer(yes) {
          if (asked.value === next) asked.value = undefined
          resolve(yes)
        },
      }
      asked.value = mine = next
    })
  }

  return { confirm }
}
