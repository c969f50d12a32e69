import type { Me } from '@/records/user'
import { dayjs } from '@/utils/dates'

const ASK_INTERVAL_MS = 60 * 60 * 1000
const NEWCOMER_DAYS = 7

interface Situation {
  me?: Pick<Me, 'added' | 'trustlevel' | 'microvolunteering'>
  modMode?: boolean
  force?: boolean
  lastAsk?: number
}

/** `verified`: there is nothing more to ask for now. `nothing`: this person isn't considered at all. */
export function whatToAsk({ me, modMode, force, lastAsk = 0 }: Situation) {
  if (!me?.microvolunteering) return 'nothing'
  if (modMode || Date.now() - lastAsk <= ASK_INTERVAL_MS || me.trustlevel === 'Excluded') return 'verified'
  if (force) return 'task'
  if (dayjs().diff(me.added, 'day') <= NEWCOMER_DAYS) return 'nothing'
  if (me.trustlevel === 'Declined') return 'verified'
  return me.trustlevel ? 'task' : 'invitation'
}
