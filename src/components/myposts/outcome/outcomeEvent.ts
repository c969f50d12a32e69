import type { EventBusKey } from '@vueuse/core'
import type { Outcome } from '@/records/post'

/** Announces, through `useEventBus`, that the member has recorded the outcome of a post. */
export const outcomeEvent: EventBusKey<{ groupid?: number; outcome: Outcome['outcome'] }> = Symbol('outcome')
