import { ref, watch } from 'vue'
import { useKeepMounted } from '@/composables/useKeepMounted'
import { useReplyStore } from '@/store/reply'
import { sentReplies } from './useReplyToPost'

/** The text in the reply box of a post. `onSent` runs once it has gone out, wherever Send was pressed. */
export function useReplyText(id: () => number, onSent: () => void) {
  const replies = useReplyStore()
  const text = ref(replies.textFor(id()))
  watch(text, (now) => replies.edit({ id: id(), text: now }))
  useKeepMounted(() => !!text.value.trim())

  // From this tab: maybe after a later sign-in, or from a box that this one has replaced.
  watch(
    () => sentReplies.get(id()),
    (sent) => sent && ['', sent.text].includes(text.value) && onSent(),
  )
  // From another tab, which has taken it out of the store that they share.
  watch(
    () => replies.textFor(id()),
    (now, before) => !now && before && before === text.value && replies.isSent && onSent(),
  )
  return text
}
