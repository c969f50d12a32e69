import { ref } from 'vue'
import { useForm } from '@/composables/useForm'
import { useKeepMounted } from '@/composables/useKeepMounted'
import { useModeratorAction } from '@/composables/useModeratorAction'
import type { Attachment, Message } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { twem } from '@/utils/emoji'
import { draftOf, type PostDraft } from '@/components/compose/edit/postDraft'
import { usePostEdit } from '@/components/compose/edit/usePostEdit'
import { createEventCheck } from '../actions/postFacts'

/** A post while a moderator edits it on its card. Nothing of it reaches the post before it is saved. */
export interface CardDraft extends PostDraft {
  groupid: number | null
  /** Photos that are uploaded but not attached to the post yet. */
  uploads: Attachment[]
  /** Another photo is being added. */
  uploading: boolean
}

export function useEditing(
  message: () => Message,
  groupid: () => number | undefined,
  /** Gets the fields that this person has changed, as they left them. */
  onSave: (changes: Partial<PostDraft>) => void,
) {
  const messages = useMessagesStore()
  const act = useModeratorAction(() => twem(message().subject))
  const merge = usePostEdit()
  // The card's own button saves, so only the checks of the fields are used.
  const form = useForm(() => {})

  const draft = ref<CardDraft>()
  const saving = ref(false)
  let before: CardDraft
  let checkEvents: ReturnType<typeof createEventCheck>
  useKeepMounted(() => !!draft.value)

  function start() {
    checkEvents = createEventCheck(message(), groupid())
    before = { ...draftOf(message()), groupid: groupid() ?? null, uploads: [], uploading: false }
    draft.value = { ...before }
  }

  async function save() {
    await form.settle()
    const mine = draft.value
    if (!mine || !form.validate()) return false
    const { id } = message()
    let saved = ''
    saving.value = true
    const done = await act(
      async () => {
        // Photos leave the post as soon as somebody removes them on its card.
        before.photos = message().attachments ?? []
        const photos = [...before.photos, ...mine.uploads]
        const edit = await merge(id, before, { ...mine, photos }, checkEvents)
        if (!edit) return false
        onSave(edit.mine)
        await messages.patch({ id, ...edit.toSend })
        const isThere = edit.current.groups?.some((entry) => entry.groupid === mine.groupid)
        if (!mine.groupid || mine.groupid === before.groupid || isThere) return
        if (Object.keys(edit.toSend).length) saved = 'The changes to the post are saved.'
        await messages.move({ id, groupid: mine.groupid })
      },
      () => saved,
    ).finally(() => (saving.value = false))
    if (done) draft.value = undefined
    return done
  }

  return {
    draft,
    saving,
    start,
    save,
    cancel: () => (draft.value = undefined),
  }
}
