import { useApi } from '@/api'
import { useMergedEdit } from '@/composables/useMergedEdit'
import type { Message } from '@/records/message'
import { pick } from '@/utils/pick'
import { draftOf, editOf, POST_FIELDS, type PostDraft } from './postDraft'

/**
 * `useMergedEdit` for a post, which it reads again. Resolves to what to send, or to nothing if the person declines to
 * replace what others have written. `check` gets the post before that question and after it, and can throw.
 */
export function usePostEdit() {
  const api = useApi()
  const merge = useMergedEdit<PostDraft>('post', POST_FIELDS)

  return async function mergePost(
    id: number,
    before: PostDraft,
    mine: PostDraft,
    check?: (current: Message | undefined) => void,
  ) {
    async function read() {
      const post = await api.message.fetch({ id, messagehistory: true })
      check?.(post)
      return post
    }
    let current = await read()
    const edit = await merge(before, mine, draftOf(current), async () => draftOf((current = await read())))
    return edit && { current, mine: pick(mine, Object.keys(edit.changes)), toSend: editOf(current, edit) }
  }
}
