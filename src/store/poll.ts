import { logFailure } from '@/utils/logFailure'
import { useAuthStore } from './auth'
import { useMiscStore } from './misc'

// An answer that never comes must not end the round.
const TIMEOUT_MS = 60_000

interface Round {
  /** Whose answer is under way, and in which mode of the app they asked. */
  asker: string
  answer?: Promise<void>
  timer?: ReturnType<typeof setTimeout>
}

const rounds = new WeakMap<object, Round>()

/**
 * Asks for a store's news now, and again a while after each answer or failure, for as long as the app runs.
 * Starting it once more asks at once, but adds no second round.
 */
export function poll(store: object, ask: () => Promise<unknown>, pause: number): Promise<void> {
  const me = useAuthStore().user?.id
  const asker = `${me} ${useMiscStore().get('tendrix')}`
  const last = rounds.get(store)
  if (last?.answer && last.asker === asker) return last.answer
  clearTimeout(last?.timer)

  const round: Round = { asker }
  rounds.set(store, round)
  round.answer = attempt(me ? ask : undefined).then(() => {
    round.answer = undefined
    if (rounds.get(store) === round) round.timer = setTimeout(() => void poll(store, ask, pause), pause)
  })
  return round.answer
}

async function attempt(ask?: () => Promise<unknown>) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const patience = new Promise((resolve) => (timer = setTimeout(resolve, TIMEOUT_MS)))
  try {
    await Promise.race([ask?.(), patience])
  } catch (error) {
    logFailure('Poll failed')(error)
  }
  clearTimeout(timer)
}
