import { createEventHook, useEventListener, useIntervalFn } from '@vueuse/core'
import { shallowRef } from 'vue'
import { apiAddress } from './http'

const ASK_TIMEOUT_MS = 5000
/** How long to wait before the server is asked again: the longer it has been away, the longer. */
const PAUSE_MS = { shortest: 2000, longest: 20_000, inBackground: 60_000 }
const LOOK_INTERVAL_MS = 5000
/** A timer that comes so late has slept. */
const SLEEP_MS = 60_000

/** Whether the server answers. Requests decide: a browser says that it is online as soon as there is any network. */
export const connected = shallowRef(true)

const returned = createEventHook<number>()
/**
 * Calls back when the server answers again, and when somebody comes back to the app or their computer wakes. Gives for how
 * many milliseconds nothing may have been read.
 */
export const onReturn = returned.on

/** Has all that is on show read again, as after a long absence. */
export const readAgain = () => void returned.trigger(Infinity)

const isVisible = () => document.visibilityState === 'visible'

let lostAt = 0
/** Since when the server is asked often: since the loss, or since a sign that the network may be back. */
let hopingSince = 0
let isAsking = false
let timer: ReturnType<typeof setTimeout>

/** One request may fail by itself, so the server's status decides whether any can reach it. */
async function askServer() {
  if (isAsking) return
  isAsking = true
  clearTimeout(timer)
  const answer = await fetch(apiAddress('/status'), {
    cache: 'no-store',
    signal: AbortSignal.timeout(ASK_TIMEOUT_MS),
  }).catch(() => undefined)
  isAsking = false
  if (answer && answer.status < 500) return noteAnswer()

  if (connected.value) lostAt = hopingSince = Date.now()
  connected.value = false
  const { shortest, longest, inBackground } = PAUSE_MS
  const pause = Math.min(longest, Math.max(shortest, (Date.now() - hopingSince) / 10))
  timer = setTimeout(askServer, isVisible() ? pause : inBackground)
}

function noteAnswer() {
  if (connected.value) return
  clearTimeout(timer)
  connected.value = true
  void returned.trigger(Date.now() - lostAt)
}

/** Takes note of how a request went. */
export function noteTransfer(isAnswered: boolean) {
  if (isAnswered) noteAnswer()
  else if (connected.value) void askServer()
}

export function watchConnection() {
  let seenAt = Date.now()

  /** Tries at once, and often again for a while. */
  function hope() {
    if (connected.value) return
    hopingSince = Date.now()
    void askServer()
  }

  function comeBack() {
    const away = Date.now() - seenAt
    seenAt = Date.now()
    if (connected.value) void returned.trigger(away)
    else hope()
  }

  useEventListener(document, 'visibilitychange', () => isVisible() && comeBack())
  useEventListener(window, 'online', hope)
  // Timers stand still while a computer sleeps, and some browsers don't say that it has.
  useIntervalFn(() => {
    if (!isVisible()) return
    if (Date.now() - seenAt > SLEEP_MS) comeBack()
    else seenAt = Date.now()
  }, LOOK_INTERVAL_MS)
}
