import { ref } from 'vue'
import { useKeepMounted } from '@/composables/useKeepMounted'
import { usePostAction } from '../actions/usePostAction'
import type { Attachment, Message } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { useMerging } from './useMerging'
import { changesOf, draftOf, type PostDraft } from '@/components/compose/edit/postDraft'

/** A post while a moderator edits it on its card. Nothing of it reaches the post before it is saved. */
export interface CardDraft extends PostDraft {
  groupid: number | null
  /** Photos that are uploaded but not attached to the post yet. */
  uploads: Attachment[]
  /** Another photo is being added. */
  uploading: boolean
}

export function useEditing(message: () => Message, groupid: () => number | undefined) {
  const messages = useMessagesStore()
  const act = usePostAction()
  const merge = useMerging()

  const draft = ref<CardDraft>()
  let before: PostDraft
  useKeepMounted(() => !!draft.value)

  function start() {
    before = draftOf(message())
    draft.value = { ...before, groupid: groupid() ?? null, uploads: [], uploading: false }
  }

  async function save() {
    const { id } = message()
    const mine = draft.value!
    const done = await act(id, async () => {
      const both = await merge(id, before, mine)
      if (!both) return false
      const { current, merged } = both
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
    start,
    save,
    cancel: () => (draft.value = undefined),
  }
}
