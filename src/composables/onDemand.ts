import {
  defineAsyncComponent,
  type AsyncComponentLoader,
  type AsyncComponentOptions,
  type Component,
} from 'vue'
import { onReturn } from '@/api/connection'
import { isMissingCode } from '@/utils/isMissingCode'

/**
 * A component whose code is loaded when it is first drawn. If that fails for want of a connection, it is drawn once the
 * connection is back.
 */
export function onDemand<C extends Component>(source: AsyncComponentLoader<C> | AsyncComponentOptions<C>) {
  return defineAsyncComponent<C>({
    ...(typeof source === 'function' ? { loader: source } : source),
    onError(error, retry, fail) {
      if (!isMissingCode(error)) return fail()
      const { off } = onReturn(() => {
        off()
        retry()
      })
    },
  })
}
