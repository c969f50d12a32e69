import { tryOnScopeDispose } from '@vueuse/core'
import { onReturn } from '@/api/connection'
import { logFailure } from '@/utils/logFailure'
import { useShown } from './useShown'

/** After so long, what is on show is read again also if nothing has failed. */
const LONG_MS = 60_000
const SPREAD_MS = 1000

interface Options {
  /** Whether to read again after a short while too. */
  always?: () => boolean
  /** It asks at once. Of the rest, each waits a little, so that not everything asks at the same moment. */
  first?: boolean
}

/**
 * Reads what a page on show holds once more when the connection is back, and when somebody comes back to the app or their
 * computer wakes. If that fails, it is read again at the next return, however soon that is.
 */
export function useReadAgain(read: () => unknown, { always = () => false, first }: Options = {}) {
  const shown = useShown()
  let isStale = false
  let timer: ReturnType<typeof setTimeout>

  async function readNow() {
    isStale = true
    try {
      await read()
      isStale = false
    } catch (error) {
      logFailure('Not read again')(error)
    }
  }

  onReturn((away) => {
    if (!shown.value || !(isStale || away > LONG_MS || always())) return
    clearTimeout(timer)
    if (first) void readNow()
    else timer = setTimeout(readNow, Math.random() * SPREAD_MS)
  })
  tryOnScopeDispose(() => clearTimeout(timer))
}
