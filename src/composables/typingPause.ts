import { promiseTimeout, until } from '@vueuse/core'

/** Whoever has typed nothing for so long has seen what they sent, and isn't writing on. */
export const PAUSE_MS = 3000

let typedAt = -Infinity
addEventListener('input', () => (typedAt = Date.now()), true)

/**
 * Resolves once nobody has typed for a while, nor `isWriting`. A dialog that opens by itself sooner would take the letters
 * that were meant for the page.
 */
export async function typingPause(isWriting = () => false) {
  const left = () => typedAt + PAUSE_MS - Date.now()
  while (isWriting() || left() > 0) {
    await until(isWriting).toBe(false)
    await promiseTimeout(left())
  }
}
