import { defineStore } from 'pinia'
import type { Location } from '@/records/location'
import type { Attachment } from '@/records/message'
import type { PostType } from '@/records/post'
import { inTurn } from '@/utils/inTurn'
import { isSame } from '@/utils/mergeEdits'
import { pick } from '@/utils/pick'
import { useAuthStore } from './auth'
import { fieldsOf, isChanged, isRepost, newDraft, WRITTEN, type Draft, type PostForm } from './helpers/draft'
import { postDrafts, settleDrafts } from './helpers/postDrafts'
import type { Attempt, Content, Posted } from './helpers/posting'

/*
 * The posts that somebody is writing. All tabs of one person show the same drafts. One tab at a time posts them, and what
 * is written in another meanwhile stays there.
 *
 * A draft is a new post, or a repost, which begins as a copy of an old post and replaces it. A repost becomes a new post
 * if its writer wants that (`startNew`), or if the old post has been deleted by the time it goes out.
 *
 * `submit` posts the drafts of one type. Then each of them is
 * - out: it is no draft any more, and `posted` lists it until My Posts shows it,
 * - refused: it is a draft as before, or
 * - perhaps out, if no answer came: the draft keeps its `attempt`. Before the wizard shows it again, and before the next
 *   try, the server is asked (`settle`). If a new post is out, what was written since then stays as a draft of another.
 *
 * When a sign-in ends meanwhile, a new post still goes out as a visitor's does, for the account with its address. For a
 * repost, or if the server asks for a sign-in after all, `submit` rejects, and the draft stays until its owner has signed
 * in and presses again. That posts nothing twice.
 */

interface ComposeState {
  email: string | null
  postcode: Location | null
  /** The community's id. */
  group: number | null
  messages: Record<number, Draft>
  attachments: Record<number, Attachment[]>
  /** The repost that this tab doesn't show, since a new post is to be written. */
  hiddenRepost?: number
  /** What is about to be posted is checked, or on its way. No form may change it. */
  locked: boolean
  /** It is on its way. */
  submitting: boolean
  /** How much of it is out, in percent. */
  progress: number
  /** What is out and has not been shown yet. */
  posted: Posted[]
  /** A photo is being uploaded, so submitting has to wait. */
  uploading: boolean
  /** This tab has shown where its posts go, so that another tab's choice must not change it. */
  placeSeen: boolean
}

const DAY = 24 * 60 * 60 * 1000
const STALE = 30 * DAY

export const useComposeStore = defineStore('compose', {
  state: (): ComposeState => ({
    email: null,
    postcode: null,
    group: null,
    messages: {},
    attachments: {},
    hiddenRepost: undefined,
    locked: false,
    submitting: false,
    progress: 0,
    posted: [],
    uploading: false,
    placeSeen: false,
  }),

  // Uploads and posting don't survive a restart, and a password is never stored.
  saved: (state) => pick(state, ['email', 'postcode', 'group', 'messages', 'attachments']),

  getters: {
    getMessage: (state) => (id: number) => state.messages[id] as Draft | undefined,
    getAttachments: (state) => (id: number) => [...(state.attachments[id] ?? [])],
    /** Reposts come first, then new drafts in the order in which they were added. */
    getDrafts: (state) => (type: PostType) =>
      Object.values(state.messages).filter(
        (draft) =>
          draft.type === type &&
          draft.id !== state.hiddenRepost &&
          (!draft.savedBy || draft.savedBy === useAuthStore().ownerId),
      ),
    /** The drafts of a type that an earlier try may have posted. */
    getUnsettled(): (type: PostType) => Draft[] {
      return (type) =>
        this.getDrafts(type).filter(({ attempt }) => attempt && ['unknown', 'posted'].includes(attempt.state))
    },
    /** The id for a new draft. */
    nextId: (state) => Math.min(-1, ...Object.keys(state.messages).map(Number)) - 1,

    formOf:
      (state) =>
      ({ id, item, description, availablenow = 1 }: Draft): PostForm => ({
        item,
        description,
        availablenow,
        photos: state.attachments[id] ?? [],
        place: state.postcode?.name,
        group: state.group,
      }),
    contentOf(): (draft: Draft) => Content {
      return (draft) => {
        const { user } = useAuthStore()
        return {
          repost: isRepost(draft) ? draft.id : undefined,
          email: this.email ?? user?.email ?? '',
          isMember: !!user,
          fields: fieldsOf(draft, this.formOf(draft)),
        }
      }
    },
    isComplete: (state) => (id: number) => {
      const draft = state.messages[id]
      return !!draft?.item?.trim() && !!(draft.description?.trim() || state.attachments[id]?.length)
    },
    hasContent: (state) => (id: number) => {
      const draft = state.messages[id]
      return !!(draft?.item?.trim() || draft?.description?.trim() || state.attachments[id]?.length)
    },
    /** A repost that says what the old post says, and was never sent. */
    isUntouched(): (draft: Draft) => boolean {
      return (draft) => !draft.attempt && !isChanged(draft, this.formOf(draft), ...WRITTEN, 'photos')
    },

    /** Whether something was written within a day. For so long, the device keeps it for a visitor. */
    isRecent: (state) => () =>
      Object.values(state.messages).some(({ changed = 0 }) => changed > Date.now() - DAY),

    /** The drafts changed after a time (milliseconds since 1970), with their place, and what is being posted. */
    writtenSince: (state) => (time: number) => {
      const drafts = Object.values(state.messages).filter(({ changed = 0 }) => changed > time)
      return {
        messages: Object.fromEntries(drafts.map((draft) => [draft.id, draft])),
        attachments: Object.fromEntries(drafts.map(({ id }) => [id, state.attachments[id] ?? []])),
        ...(drafts.length && pick(state, ['postcode', 'group', 'placeSeen'])),
        ...pick(state, ['locked', 'submitting', 'progress', 'posted', 'uploading']),
      }
    },
  },

  actions: {
    setMessage(draft: Draft) {
      // Whoever goes back to a repost after writing something new must not post both.
      const repost = this.messages[this.hiddenRepost ?? 0]
      if (repost && this.isUntouched(repost)) this.clearMessage(repost)
      this.messages[draft.id] = { ...draft, changed: Date.now() }
    },

    setItem({ id, type, item, availablenow }: Omit<Draft, 'description'>) {
      this.setMessage({ ...(this.messages[id] ?? newDraft(id, type)), item, availablenow })
    },

    setDescription({ id, type, description }: Omit<Draft, 'item'>) {
      this.setMessage({ ...(this.messages[id] ?? newDraft(id, type)), description })
    },

    addAttachment({ id, type, attachment }: { id: number; type: PostType; attachment: Attachment }) {
      this.setMessage(this.messages[id] ?? newDraft(id, type))
      this.attachments[id] = [...this.getAttachments(id), attachment]
    },

    removeAttachment({ id, photoid }: { id: number; photoid: number }) {
      this.attachments[id] = this.getAttachments(id).filter((photo) => photo.id !== photoid)
    },

    setAttachmentsForMessage({ id, attachments }: { id: number; attachments: Attachment[] }) {
      this.attachments[id] = attachments
    },

    // A later draft may get the same id, and must not find photos there.
    clearMessage({ id }: { id: number }) {
      delete this.messages[id]
      delete this.attachments[id]
    },

    clearMessages() {
      this.messages = {}
      this.attachments = {}
      this.hiddenRepost = undefined
    },

    /** Removes drafts that haven't changed for a month. */
    prune() {
      for (const draft of Object.values(this.messages)) {
        // Earlier versions of the app didn't note the time.
        draft.changed ??= Date.now()
        if (draft.changed < Date.now() - STALE) this.clearMessage(draft)
      }
    },

    /** Somebody who wants to write a new post must not find a repost, unless they have changed it. */
    hideRepost({ type }: { type: PostType }) {
      this.hiddenRepost = this.getDrafts(type).find(this.isUntouched)?.id ?? this.hiddenRepost
    },

    showRepost() {
      this.hiddenRepost = undefined
    },

    /** Goes on with a new post, which keeps what was written in a repost, but not what was only copied. */
    startNew(repost: Draft) {
      const id = this.nextId
      const changed = WRITTEN.filter((field) => isChanged(repost, this.formOf(repost), field))
      this.setMessage({ ...newDraft(id, repost.type), ...pick(repost, changed) })
      const isCopied = (photo: Attachment) => repost.original?.photos.some((old) => isSame(old, photo))
      const attachments = this.getAttachments(repost.id).filter((photo) => !isCopied(photo))
      this.setAttachmentsForMessage({ id, attachments })
      this.clearMessage(repost)
    },

    /** Puts a member's changes over what volunteers have made of the post meanwhile. */
    setMerged(repost: Draft, merged: PostForm, current: PostForm) {
      this.setMessage({ ...repost, ...pick(merged, WRITTEN) })
      this.setAttachmentsForMessage({ id: repost.id, attachments: merged.photos })
      this.group = merged.group
      // The same object, by which later tries are known to belong to this edit.
      Object.assign(repost.original!, current)
    },

    renumber(draft: Draft, id: number) {
      this.setMessage({ ...draft, id })
      this.setAttachmentsForMessage({ id, attachments: this.getAttachments(draft.id) })
      this.clearMessage(draft)
    },

    /** Forgets the drafts, and by whom and where they were to be posted. */
    forget() {
      this.$reset()
    },

    /** A visitor signs in in another tab, where `others` may have the same ids. */
    separateDrafts(others: Record<number, Draft> = {}) {
      if (this.locked) return
      for (const draft of Object.values(this.messages))
        if (!isRepost(draft) && this.hasContent(draft.id) && draft.changed !== others[draft.id]?.changed)
          this.renumber(draft, draft.id - Math.ceil(Math.random() * 1e9))
    },

    setEmail(email: string | null) {
      this.email = email
    },

    setGroup(group: number | null) {
      this.group = group
    },

    setPostcode(postcode: Location | null) {
      this.postcode = postcode
    },

    /** Keeps the chosen community if it is near the new postcode, and otherwise chooses the nearest. */
    choosePostcode(postcode: Location) {
      const isSame = postcode.id === this.postcode?.id
      this.postcode = postcode
      const near = postcode.groupsnear?.filter(({ type }) => type === 'Trovana') ?? []
      if (this.group && (isSame || near.some(({ id }) => id === this.group))) return
      this.group = near[0]?.id ?? null
    },

    setPlaceSeen() {
      this.placeSeen = true
    },

    setUploading(uploading: boolean) {
      this.uploading = uploading
    },

    /** Posts the drafts of a type. Resolves to false if `check` does, which comes first. */
    async submit({ type, check }: { type: PostType; check?: () => Promise<boolean> }): Promise<boolean> {
      if (this.locked) return true
      this.locked = true
      try {
        if (check && !(await check())) return false
        this.submitting = true
        this.progress = 0
        await inTurn('post', () => postDrafts(this, type))
        return true
      } finally {
        this.submitting = this.locked = false
      }
    },

    /** Finds out what became of earlier tries, so that no form shows a draft that has been posted. */
    settle({ type }: { type: PostType }): Promise<void> {
      return settleDrafts(this, type)
    },

    setProgress(progress: number) {
      this.progress = progress
    },

    setAttempt({ id, attempt }: { id: number; attempt?: Attempt }) {
      if (this.messages[id]) this.messages[id].attempt = attempt
    },

    addPosted(posted: Posted) {
      this.posted.push(posted)
    },

    /** Hands over what has been posted since the last call. */
    takePosted(): Posted[] {
      return this.posted.splice(0)
    },
  },
})
