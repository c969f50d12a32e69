import { computed } from 'vue'
import type { Message } from '@/records/message'
import { useMessagesStore } from '@/store/messages'

export interface ShownPostProps {
  id: number
  /** Shown instead of the cached post. */
  messageOverride?: Message
}

/** The post that a component shows: the record it was given, else the cached one. */
export function useShownPost(props: ShownPostProps) {
  const messages = useMessagesStore()
  return computed(() => props.messageOverride ?? messages.get(props.id))
}
