import { computed, ref } from 'vue'
import { useApi } from '@/api'
import { useConfirm } from '@/composables/useConfirm'
import { useKept } from '@/composables/useKept'
import { usePostAction } from '@/composables/usePostAction'
import type { Attachment, Message } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { changesOf, draftOf, mergeDrafts, type PostDraft } from './postDraft'

/** A post while a moderator edits it on its card. Nothing of it reaches the post before it is saved. */
export interface CardDraft extends PostDraft {
  groupid: number | null
  /** Photos that the server has, but the post not yet. */
  uploads: Attachment[]
}

export function useEditing(message: () => Message, groupid: () => number | undefined) {
  const api = useApi()
  const messages = useMessagesStore()
  const act = usePostAction()
  const { confirm } = useConfirm()

  const draft = ref<CardDraft>()
  let before: PostDraft
  useKept(() => !!draft.value)

  function start() {
    before = draftOf(message())
    draft.value = { ...before, groupid: groupid() ?? null, uploads: [] }
  }

  async function save() {
    const { id } = message()
    const mine = draft.value!
    const done = await act(id, async () => {
      // Somebody else may have changed the post since: what is untouched here stays as it is by now.
      const current = await api.message.fetch({ id, messagehistory: true })
      const { merged, clashes } = mergeDrafts(before, mine, draftOf(current))
      const question = {
        title: 'Somebody else has changed this post',
        message: `They changed the ${clashes.join(' and the ')} too. Save yours instead?`,
      }
      if (clashes.length && !(await confirm(question))) return false

      const photos = [...(current.attachments ?? []), ...mine.uploads].map((photo) => photo.id)
      await messages.patch({ id, ...changesOf(merged), attachments: [...new Set(photos)] })
      const isThere = current.groups?.some((entry) => entry.groupid === mine.groupid)
      if (mine.groupid && !isThere) await messages.move({ id, groupid: mine.groupid })
    })
    if (done) draft.value = undefined
    return done
  }

  return {
    draft,
    editing: computed(() => !!draft.value),
    start,
    save,
    cancel: () => (draft.value = undefined),
  }
}
