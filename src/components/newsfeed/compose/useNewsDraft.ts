import { until } from '@vueuse/core'
import { computed, onScopeDispose, ref, shallowReactive } from 'vue'
import { ExplainedError } from '@/api/errors'
import { useChange } from '@/composables/useChange'
import { useForm } from '@/composables/useForm'
import { useKeepMounted } from '@/composables/useKeepMounted'
import { useMe } from '@/composables/useMe'
import type { NewsItem } from '@/records/newsfeed'
import { useNewsfeedStore } from '@/store/newsfeed'
import { untwem } from '@/utils/emoji'

export interface DraftPhotoState {
  /** The uploader is open. */
  choosing: boolean
  uploading: boolean
  uploaded?: { id: number; paththumb: string }
}

interface Options {
  /** The item that is answered. Without one, the draft starts a thread. */
  replyTo?: () => NewsItem
  /** Gets the new item, unless it has gone again already. */
  onSent: (item?: NewsItem) => void
}

const UNSEEN = 'This has been deleted meanwhile, so nobody would see what you write here.'

const noPhoto = (): DraftPhotoState => ({ choosing: false, uploading: false })

const newDraft = () => ({
  text: ref(''),
  /** What the box said at each press whose text is still to be sent. */
  pressed: [] as string[],
  photo: ref(noPhoto()),
  change: useChange(),
})

/** Drafts whose box has gone, such as when the feed's area is changed. The next box for the same item has them again. */
const unsent = shallowReactive(new Map<string, ReturnType<typeof newDraft>>())

/** Whether this person has drafts whose box has gone. Those of others stay for when they sign in again. */
export const hasUnsentDrafts = (myid?: number) =>
  [...unsent].some(
    ([key, { text, photo }]) => key.startsWith(`${myid} `) && (text.value || photo.value.uploaded),
  )

/** The text and photo of a new thread or reply. Both stay until the server has accepted them. */
export function useNewsDraft({ replyTo, onSent }: Options) {
  const store = useNewsfeedStore()
  const { myid } = useMe()
  const key = `${myid.value} ${replyTo?.().id}`
  // The same draft, because it may still be on its way to the server, and is emptied then.
  const draft = unsent.get(key) ?? newDraft()
  const isRestored = unsent.delete(key)
  const { text, photo } = draft
  const { busy: sending, failure, run } = draft.change
  onScopeDispose(() => {
    // The uploader goes with its box.
    photo.value.uploading = false
    if (!isEmpty.value) unsent.set(key, draft)
  })

  const isEmpty = computed(() => !text.value && !photo.value.choosing && !photo.value.uploaded)
  useKeepMounted(() => !isEmpty.value)

  // The box's own button sends, so only the check of the photo is used.
  const form = useForm(() => {}, { keepAs: `news ${key}` })

  /** Resolves to false if the photo could not be uploaded, or was cancelled after the press. */
  async function hasPhoto() {
    const isWaiting = photo.value.uploading
    if (isWaiting) await until(() => photo.value.uploading).toBe(false)
    return form.validate() && !(isWaiting && photo.value.choosing)
  }

  async function post() {
    const pressed = draft.pressed.shift() ?? ''
    // Whoever has corrected it while its photo was uploaded means what the box says now.
    const sent = text.value.startsWith(pressed) ? pressed : text.value
    const imageid = photo.value.uploaded?.id
    const parent = replyTo?.()
    const item = await store.send({
      message: untwem(sent),
      imageid,
      ...(parent && { replyto: parent.id, threadhead: parent.threadhead }),
    })
    if (parent && !item) throw new ExplainedError(UNSEEN)
    // What was typed or attached meanwhile stays.
    if (text.value.startsWith(sent)) text.value = text.value.slice(sent.length)
    form.forgetKept(text.value)
    draft.pressed = draft.pressed
      .filter((later) => later.startsWith(sent))
      .map((later) => later.slice(sent.length))
      .filter((later) => later.trim())
    if (photo.value.uploaded?.id === imageid)
      photo.value = photo.value.uploading ? { ...photo.value, uploaded: undefined } : noPhoto()
    onSent(item)
  }

  /** What is written and sent while something is on its way goes out after it. */
  async function send() {
    if (text.value.trim()) draft.pressed.push(text.value)
    if (sending.value) return
    while (draft.pressed.length)
      if (!(await run(async () => (await hasPhoto()) && post()))) draft.pressed = []
  }

  return { text, photo, isEmpty, isRestored, sending, failure, send }
}
