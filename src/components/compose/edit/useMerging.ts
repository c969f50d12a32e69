import { useApi } from '@/api'
import { useConfirm } from '@/composables/useConfirm'
import { draftOf, mergeDrafts, type PostDraft } from './postDraft'

/**
 * Fetches a post again before saving, to keep other people's changes to the fields that this person didn't
 * touch. On a conflict it asks, and resolves to nothing if they decline.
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
