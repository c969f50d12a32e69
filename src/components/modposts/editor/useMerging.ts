import { useApi } from '@/api'
import { useConfirm } from '@/composables/useConfirm'
import { draftOf, mergeDrafts, type PostDraft } from './postDraft'

/**
 * Reads a post again before it is saved: what a moderator has left untouched stays as somebody else has made
 * it since. Where both have changed the same, the moderator is asked; a no resolves to nothing.
 */
export function useMerging() {
  const api = useApi()
  const { confirm } = useConfirm()

  return async function merge(id: number, before: PostDraft, mine: PostDraft) {
    const current = await api.message.fetch({ id, messagehistory: true })
    const { merged, clashes } = mergeDrafts(before, mine, draftOf(current))
    const question = {
      title: 'Somebody else has changed this post',
      message: `They changed the ${clashes.join(' and the ')} too. Save yours instead?`,
    }
    return clashes.length && !(await confirm(question)) ? undefined : { current, merged }
  }
}
