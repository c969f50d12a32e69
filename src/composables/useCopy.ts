import { refAutoReset } from '@vueuse/core'
import { copyText } from '@/phone'

const SHOWN_FOR = 2000

/** Copies a text; `copied` holds for a moment after that has worked. */
export function useCopy() {
  const copied = refAutoReset(false, SHOWN_FOR)

  async function copy(text: string) {
    copied.value = false
    await copyText(text)
    copied.value = true
  }

  return { copied, copy }
}
