import { computed, reactive } from 'vue'
import { useRepost } from '@/components/compose/useRepost'
import { useDialog } from '@/composables/useDialog'
import type { Message } from '@/records/message'
import type { Outcome } from '@/records/post'
import { checkOutcome } from '../checkOutcome'
import { allowedActions, isOpen } from '../postState'
import { usePromiseDialog } from '../promise/usePromiseDialog'

/** What the buttons of a post's card do. The links in mails name the same actions. */
export function useCardActions(message: () => Message) {
  const outcomeDialog = useDialog(() => import('../outcome/OutcomeModal.vue'))
  const editDialog = useDialog(() => import('../MessageEditModal.vue'))
  const promise = usePromiseDialog(message)
  const { repost, reposting } = useRepost()

  const allowed = computed(() => allowedActions(message()))
  const outcome = (type: Outcome['outcome']) => outcomeDialog.open({ message: message(), type })

  /** An item that was given away on another device must not be on offer again by mistake. */
  async function repostUnlessOver() {
    const { id } = message()
    if (isOpen(message())) await checkOutcome(id)
    return repost(id)
  }

  const run = {
    taken: () => outcome('Taken'),
    received: () => outcome('Received'),
    withdraw: () => outcome('Withdrawn'),
    repost: repostUnlessOver,
    edit: () => editDialog.open({ message: message() }),
    promise: () => promise(),
  }

  /** A word that names nothing which can be done with the post is ignored. */
  async function followLink(word: string) {
    const completion = message().type === 'Offer' ? 'taken' : 'received'
    const name = (word === 'completed' ? completion : word) as keyof typeof run
    // A post without a place has no Repost button, but the wizard that the link opens asks for one.
    const possible = name === 'repost' ? message().canrepost && message().item : allowed.value[name]
    if (Object.hasOwn(run, name) && possible) await run[name]()
  }

  return reactive({ allowed, run, reposting, followLink })
}

export type CardActions = ReturnType<typeof useCardActions>
