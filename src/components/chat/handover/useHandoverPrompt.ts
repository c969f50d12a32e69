import { computed } from 'vue'
import { useMe } from '@/composables/useMe'
import { useMiscValue } from '@/composables/useMiscValue'
import { useOpenChat } from '../pane/useChat'
import { detectHandover } from './detectHandover'

const MAX_DISMISSED = 10

/** Decides whether to ask about a hand-over in the open chat, and remembers where the answer was no. */
export function useHandoverPrompt() {
  const { myid } = useMe()
  const { id, chatmessages } = useOpenChat()
  const dismissed = useMiscValue('nothandover', [])

  return {
    handover: computed(() =>
      dismissed.value.includes(id) ? undefined : detectHandover(chatmessages.value, myid.value),
    ),
    notHandover: () => (dismissed.value = [...dismissed.value, id].slice(-MAX_DISMISSED)),
    askAgain: () => (dismissed.value = dismissed.value.filter((other) => other !== id)),
  }
}
