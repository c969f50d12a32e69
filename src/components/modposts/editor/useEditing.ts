import { ref } from 'vue'
import { useKeepMounted } from '@/composables/useKeepMounted'
import { useModeratorAction } from '@/composables/useModeratorAction'
import type { Attachment, Message } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { changesOf, draftOf, mergePhotos, type PostDraft } from '@/components/compose/edit/postDraft'
import { useMerging } from '@/components/compose/edit/useMerging'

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
  const act = useModeratorAction()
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
    const done = await act(async () => {
      const both = await merge(id, before, mine)
      if (!both) return false
      const { current, merged } = both
      const attachments = mergePhotos([], mine.uploads, current.attachments)
      await messages.patch({ id, ...changesOf(merged), attachments })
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
