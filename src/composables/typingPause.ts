import { refAutoReset, until } from '@vueuse/core'

/** Whoever has typed nothing for so long has seen what they sent, and isn't writing on. */
export const PAUSE_MS = 3000

const isTyping = refAutoReset(false, PAUSE_MS)
addEventListener('input', () => (isTyping.value = true), true)

/**
 * Resolves once nobody has typed for a while, nor `isWriting`. A dialog that opens by itself sooner would take the letters
 * that were meant for the page.
 */
export const typingPause = (isWriting = () => false) => until(() => isTyping.value || isWriting()).toBe(false)
