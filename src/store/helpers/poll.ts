import { toRaw } from 'vue'
import { logFailure } from '@/utils/logFailure'
import { useAuthStore } from '../auth'
import { useMiscStore } from '../misc'
import { schedulePoll } from './schedulePoll'

// A request that never settles must not stop the polling.
const TIMEOUT_MS = 60_000

interface Round {
  /** Whose answer is under way, and in which mode of the app they asked. */
  asker: string
  answer?: Promise<void>
  failures: number
  cancel?: () => void
}

// The development tools wrap a store anew for each call, so the raw one is the key.
const rounds = new WeakMap<object, Round>()

/**
 * Polls for a store now, and again a while after each answer, for as long as the app runs. Starting
 * it again polls at once, but doesn't start a second timer.
 */
export function poll(store: object, ask: () => Promise<unknown>, pause: number): Promise<void> {
  const key = toRaw(store)
  const me = useAuthStore().user?.id
  const asker = `${me} ${useMiscStore().get('tendrix')}`
  const last = rounds.get(key)
  if (last?.answer && last.asker === asker) return last.answer
  last?.cancel?.()

  const round: Round = { asker, failures: 0 }
  rounds.set(key, round)
  round.answer = attempt(me ? ask : undefined).then((isDone) => {
    round.answer = undefined
    if (!isDone) round.failures = (last?.failures ?? 0) + 1
    if (rounds.get(key) === round)
      round.cancel = schedulePoll(() => poll(store, ask, pause), pause, round.failures)
  })
  return round.answer
}

/** Resolves to whether the answer has come. */
async function attempt(ask?: () => Promise<unknown>) {
  let isDone = !ask
  let timer: ReturnType<typeof setTimeout> | undefined
  const timeout = new Promise((resolve) => (timer = setTimeout(resolve, TIMEOUT_MS)))
  try {
    await Promise.race([ask?.().then(() => (isDone = true)), timeout])
  } catch (error) {
    logFailure('Poll failed')(error)
  }
  clearTimeout(timer)
  return isDone
}
