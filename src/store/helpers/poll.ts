import { toRaw } from 'vue'
import { logFailure } from '@/utils/logFailure'
import { useAuthStore } from '../auth'
import { useMiscStore } from '../misc'

// A request that never settles must not stop the polling.
const TIMEOUT_MS = 60_000

interface Round {
  /** Whose answer is under way, and in which mode of the app they asked. */
  asker: string
  answer?: Promise<void>
  timer?: ReturnType<typeof setTimeout>
}

// The development tools wrap a store anew for each call, so the raw one is the key.
const rounds = new WeakMap<object, Round>()

/**
 * Polls for a store now, and again a while after each answer or failure, for as long as the app runs. Starting
 * it again polls at once, but doesn't start a second timer.
 */
export function poll(store: object, ask: () => Promise<unknown>, pause: number): Promise<void> {
  const key = toRaw(store)
  const me = useAuthStore().user?.id
  const asker = `${me} ${useMiscStore().get('tendrix')}`
  const last = rounds.get(key)
  if (last?.answer && last.asker === asker) return last.answer
  clearTimeout(last?.timer)

  const round: Round = { asker }
  rounds.set(key, round)
  round.answer = attempt(me ? ask : undefined).then(() => {
    round.answer = undefined
    if (rounds.get(key) === round) round.timer = setTimeout(() => void poll(store, ask, pause), pause)
  })
  return round.answer
}

async function attempt(ask?: () => Promise<unknown>) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const timeout = new Promise((resolve) => (timer = setTimeout(resolve, TIMEOUT_MS)))
  try {
    await Promise.race([ask?.(), timeout])
  } catch (error) {
    logFailure('Poll failed')(error)
  }
  clearTimeout(timer)
}
