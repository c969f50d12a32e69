import { useApi } from '@/api'
import { useConfirm } from '@/composables/useConfirm'
import { draftOf, mergeDrafts, noteSaved, type PostDraft } from './postDraft'

/**
 * Fetches a post again before saving, to keep other people's changes to the fields that this person didn't
 * touch. On a conflict it asks, and resolves to nothing if they decline. `before` is the post as the edit began; it
 * follows what an earlier try has saved.
 */
export function useMerging() {
  const api = useApi()
  const { confirm } = useConfirm()
  const tries = new WeakMap<PostDraft, PostDraft>()

  return async function merge(id: number, before: PostDraft, mine: PostDraft) {
    const current = await api.message.fetch({ id, messagehistory: true })
    const theirs = draftOf(current)
    noteSaved(before, tries.get(before) ?? before, theirs)
    tries.set(before, { ...mine })
    const { merged, clashes } = mergeDrafts(before, mine, theirs)
    const question = {
      title: 'Somebody else has changed this post',
      message: `They changed the ${clashes.join(' and the ')} too. Save yours instead?`,
    }
    return clashes.length && !(await confirm(question)) ? undefined : { current, merged }
  }
}
