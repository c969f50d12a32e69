import { useModeratorAction } from '@/composables/useModeratorAction'
import { useChatMessagesStore } from '@/store/chatmessages'
import { logFailure } from '@/utils/logFailure'

/** Runs a decision about held messages. After a failure the queue is read again: a colleague may have acted. */
export function useReviewAction() {
  const store = useChatMessagesStore()
  const act = useModeratorAction()

  return (step: () => Promise<unknown>) =>
    act(() =>
      step().catch((error) => {
        store.refetchQueue({ dropDecided: true }).catch(logFailure('Queue not refreshed'))
        throw error
      }),
    )
}
