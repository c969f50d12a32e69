import { logFailure } from '@/utils/logFailure'

/** Adds values to the current history entry, where Back finds them again in `history.state`. */
export function saveInHistory(values: { msgid?: number; cardTop?: number; search?: string }) {
  try {
    // The router keeps its own values in the same state.
    history.replaceState({ ...history.state, ...values }, '')
  } catch (error) {
    // Some browsers refuse frequent calls.
    logFailure('History entry not saved')(error)
  }
}
