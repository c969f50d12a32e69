import { connected, onReturn } from '@/api/connection'

/** A poll that goes on failing waits twice as long each time, up to this. */
const LONGEST_MS = 60_000
const FACTOR_IN_BACKGROUND = 4
/** The polls don't all ask at once when the server is back. */
const SPREAD_MS = 1000

/**
 * Calls `ask` after a pause, which is longer after failures and in a tab in the background. While there is no connection it
 * waits for that. Returns a function that cancels it.
 */
export function schedulePoll(ask: () => unknown, pause: number, failures = 0) {
  const slower = Math.min(pause * 2 ** Math.max(0, failures - 1), Math.max(pause, LONGEST_MS))
  const wait = slower * (document.visibilityState === 'hidden' ? FACTOR_IN_BACKGROUND : 1)
  let isDue = false

  function run() {
    isDue = true
    if (!connected.value) return
    cancel()
    ask()
  }
  let timer = setTimeout(run, wait)
  const { off } = onReturn((away) => {
    if (!isDue && !failures && away < pause) return
    clearTimeout(timer)
    timer = setTimeout(run, Math.random() * SPREAD_MS)
  })
  function cancel() {
    clearTimeout(timer)
    off()
  }
  return cancel
}
