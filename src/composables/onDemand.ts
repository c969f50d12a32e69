import { promiseTimeout, until } from '@vueuse/core'
import {
  defineAsyncComponent,
  type AsyncComponentLoader,
  type AsyncComponentOptions,
  type Component,
} from 'vue'
import { connected } from '@/api/connection'
import { fetchCode, MissingFile } from '@/utils/fetchFirst'

const PAUSE_MS = 3000

/** Resolves once the server gives out a file that it didn't before. */
async function waitFor(file: string): Promise<void> {
  await promiseTimeout(PAUSE_MS)
  await until(connected).toBe(true)
  return fetchCode(file).catch(() => waitFor(file))
}

/**
 * A component whose code is loaded when it is first drawn. If that fails for want of a connection, it is drawn as soon as
 * it can be loaded.
 */
export function onDemand<C extends Component>(source: AsyncComponentLoader<C> | AsyncComponentOptions<C>) {
  return defineAsyncComponent<C>({
    ...(typeof source === 'function' ? { loader: source } : source),
    onError(error, retry, fail) {
      if (error instanceof MissingFile && !error.isGone) void waitFor(error.file).then(retry)
      else fail()
    },
  })
}
