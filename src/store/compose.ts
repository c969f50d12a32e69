import { defineStore } from 'pinia'
import { isRefusal } from '@/api/errors'
import type { Location } from '@/records/location'
import type { Attachment } from '@/records/message'
import type { PostType } from '@/records/post'
import { untwem } from '@/utils/emoji'
import { inTurn } from '@/utils/inTurn'
import { logFailure } from '@/utils/logFailure'
import { isSame } from '@/utils/mergeEdits'
import { pick } from '@/utils/pick'
import { useAuthStore } from './auth'
import {
  Posting,
  PostedBeforeError,
  type Attempt,
  type Content,
  type Posted,
  type Result,
} from './helpers/posting'

/** What a form says about a post that goes out again. */
export interface Copy {
  item: string | null
  description: string | null
  availablenow: number
  photos: Attachment[]
  /** Its postcode. */
  place?: string
  /** The community's id. */
  group: number | null
}

/** What is written about each post. The place and the community are the same for all that go out together. */
export const WRITTEN = ['item', 'description', 'availablenow'] as const

/** A post that is being written. One that goes out again keeps its id; a new one has a negative id. */
export interface Draft {
  id: number
  type: PostType
  item: string | null
  description: string | null
  availablenow?: number
  /** The owner of a repost; nobody else may submit it. */
  savedBy?: number
  /** The post that goes out again, as its form began. */
  original?: Copy
  /** An earlier try to post it. */
  attempt?: Attempt
  changed?: number
}

interface ComposeState {
  email: string | null
  postcode: Location | null
  /** The community's id. */
  group: number | null
  messages: Record<number, Draft>
  attachments: Record<number, Attachment[]>
  /** The copy of an old post that this tab leaves out, since a new one is to be written. */
  abandoned?: number
  submitting: boolean
  /** What is about to be posted is checked, or on its way. No form may change it. */
  locked: boolean
  /** What has gone out and has not been shown yet. */
  posted: Posted[]
  /** How much of the drafts is posted, in percent. */
  progress: number
  /** A photo is being uploaded, so submitting has to wait. */
  uploading: boolean
  /** This tab has shown where its posts go, so that another tab's choice must not change it. */
  placeSeen: boolean
}

const STALE = 30 * 24 * 60 * 60 * 1000

/** The wizard's pages take turns, since a late result for one would be taken for the next draft's. */
let lastSettling = Promise.resolve()

const blank = (id: number, type: PostType): Draft => ({ id, type, item: null, description: null })

export const useComposeStore = defineStore('compose', {
  state: (): ComposeState => ({
    email: null,
    postcode: null,
    group: null,
    messages: {},
    attachments: {},
    abandoned: undefined,
    submitting: false,
    locked: false,
    posted: [],
    progress: 0,
    uploading: false,
    placeSeen: false,
  }),

  // Uploads and posting don't survive a restart, and a password is never stored.
  saved: ({ abandoned, uploading, placeSeen, submitting, locked, posted, progress, ...written }) => written,

  getters: {
    getMessage: (state) => (id: number) => state.messages[id] as Draft | undefined,
    getAttachments: (state) => (id: number) => [...(state.attachments[id] ?? [])],
    /** Reposts come first, then new drafts in the order in which they were added. */
    getDrafts: (state) => (type: PostType) =>
      Object.values(state.messages).filter(
        (draft) =>
          draft.type === type &&
          draft.id !== state.abandoned &&
          (!draft.savedBy || draft.savedBy === useAuthStore().ownerId),
      ),
    /** The drafts of a type that an earlier try may have posted. */
    getUnsettled(): (type: PostType) => Draft[] {
      return (type) =>
        this.getDrafts(type).filter(({ attempt }) => attempt && ['unknown', 'posted'].includes(attempt.state))
    },
    /** The id for a new draft. */
    nextId: (state) => Math.min(-1, ...Object.keys(state.messages).map(Number)) - 1,
    /** The drafts changed after a time (milliseconds since 1970), with their place, and what is being posted. */
    writtenSince: (state) => (time: number) => {
      const drafts = Object.values(state.messages).filter(({ changed = 0 }) => changed > time)
      const { postcode, group, placeSeen, submitting, locked, posted, progress, uploading } = state
      return {
        messages: Object.fromEntries(drafts.map((draft) => [draft.id, draft])),
        attachments: Object.fromEntries(drafts.map(({ id }) => [id, state.attachments[id] ?? []])),
        ...(drafts.length && { postcode, group, placeSeen }),
        ...{ submitting, locked, posted, progress, uploading },
      }
    },
    copyOf:
      (state) =>
      ({ id, item, description, availablenow = 1 }: Draft): Copy => ({
        ...{ item, description, availablenow, photos: state.attachments[id] ?? [] },
        ...{ place: state.postcode?.name, group: state.group },
      }),
    writtenIn(): (draft: Draft) => unknown[] {
      return (draft) => Object.values(pick(this.copyOf(draft), [...WRITTEN, 'photos']))
    },
    /** Which of these have been changed in a draft since they were copied from a post. All are new in a new post. */
    isChanged(): (draft: Draft, ...fields: (keyof Copy)[]) => boolean {
      return (draft, ...fields) => {
        const [{ original }, copy] = [draft, this.copyOf(draft)]
        return !original || fields.some((field) => !isSame(original[field], copy[field]))
      }
    },
    /** Nothing was written in the copy of a post, nor was it sent. */
    isUntouched(): (draft: Draft) => boolean {
      return (draft) => !draft.attempt && !this.isChanged(draft, ...WRITTEN, 'photos')
    },
    /** What goes to the server for a draft. What volunteers have put right in a post stays, so only changes go. */
    contentOf(): (draft: Draft) => Content {
      return (draft) => {
        const { user } = useAuthStore()
        const { item, description, availablenow, photos, place, group } = this.copyOf(draft)
        // The server makes a post's subject from these three.
        const subject = { msgtype: draft.type, item: untwem(item?.trim() ?? ''), location: place }
        return {
          repost: draft.id > 0 ? draft.id : undefined,
          email: this.email ?? user?.email ?? '',
          isMember: !!user,
          fields: {
            ...(this.isChanged(draft, 'item', 'place') && subject),
            ...(this.isChanged(draft, 'description') && { textbody: untwem(description?.trim() ?? '') }),
            ...(this.isChanged(draft, 'photos') && { attachments: photos.map(({ id }) => id) }),
            groupid: group ?? undefined,
            availablenow,
            availableinitially: availablenow,
          },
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
  },

  actions: {
    setMessage(draft: Draft) {
      // Whoever goes back to a copy after writing something new must not post both.
      const copy = this.messages[this.abandoned ?? 0]
      if (copy && this.isUntouched(copy)) this.clearMessage(copy)
      this.messages[draft.id] = { ...draft, changed: Date.now() }
    },

    setItem({ id, type, item, availablenow }: Omit<Draft, 'description'>) {
      this.setMessage({ ...(this.messages[id] ?? blank(id, type)), item, availablenow })
    },

    setDescription({ id, type, description }: Omit<Draft, 'item'>) {
      this.setMessage({ ...(this.messages[id] ?? blank(id, type)), description })
    },

    addAttachment({ id, type, attachment }: { id: number; type: PostType; attachment: Attachment }) {
      this.setMessage(this.messages[id] ?? blank(id, type))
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

    /** Somebody who wants to write a new post must not find the copy of an old one, unless they have changed it. */
    abandonCopy({ type }: { type: PostType }) {
      this.abandoned = this.getDrafts(type).find(this.isUntouched)?.id ?? this.abandoned
    },

    returnToCopy() {
      this.abandoned = undefined
    },

    /** Goes on with a new post, which keeps what was written, but not what was only copied from the old one. */
    startNew(draft: Draft) {
      const id = this.nextId
      const changed = WRITTEN.filter((field) => this.isChanged(draft, field))
      this.setMessage({ ...blank(id, draft.type), ...pick(draft, changed) })
      const isCopied = (photo: Attachment) => draft.original?.photos.some((old) => isSame(old, photo))
      const attachments = this.getAttachments(draft.id).filter((photo) => !isCopied(photo))
      this.setAttachmentsForMessage({ id, attachments })
      this.clearMessage(draft)
    },

    /** Puts a member's changes over what volunteers have made of the post meanwhile. */
    setMerged(draft: Draft, merged: Copy, current: Copy) {
      this.setMessage({ ...draft, ...pick(merged, WRITTEN) })
      this.setAttachmentsForMessage({ id: draft.id, attachments: merged.photos })
      this.group = merged.group
      // The same object, by which later tries are known to belong to this edit.
      Object.assign(draft.original!, current)
    },

    clearMessages() {
      this.messages = {}
      this.attachments = {}
      this.abandoned = undefined
    },

    /** Removes drafts that haven't changed for a month. */
    prune() {
      for (const draft of Object.values(this.messages)) {
        // Earlier versions of the app didn't note the time.
        draft.changed ??= Date.now()
        if (draft.changed < Date.now() - STALE) this.clearMessage(draft)
      }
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

    setPlaceSeen() {
      this.placeSeen = true
    },

    setUploading(uploading: boolean) {
      this.uploading = uploading
    },

    /** Keeps the chosen community if it is near the new postcode, and otherwise chooses the nearest. */
    choosePostcode(postcode: Location) {
      const isSame = postcode.id === this.postcode?.id
      this.postcode = postcode
      const near = postcode.groupsnear?.filter(({ type }) => type === 'Trovana') ?? []
      if (this.group && (isSame || near.some(({ id }) => id === this.group))) return
      this.group = near[0]?.id ?? null
    },

    /** Hands over what has been posted since the last call. */
    takePosted(): Posted[] {
      return this.posted.splice(0)
    },

    /** Finds out what became of earlier tries, so that no form shows a draft that has been posted. */
    settle({ type }: { type: PostType }) {
      const settling = lastSettling.catch(() => {}).then(() => this.settleDrafts(type))
      lastSettling = settling
      return settling
    },

    async settleDrafts(type: PostType) {
      for (const draft of this.getUnsettled(type)) {
        try {
          const posted = await this.posting(draft, this.contentOf(draft)).settle()
          if (posted) this.keepPosted(draft, posted)
        } catch (error) {
          // The form shows it again, to be put right.
          if (!isRefusal(error)) throw error
        }
      }
    },

    /**
     * Posts the drafts of a type. Each moves to `posted` once it is out, so that another try posts only the rest.
     * Resolves to false if `check` does, which comes first.
     */
    async submit({ type, check }: { type: PostType; check?: () => Promise<boolean> }) {
      if (this.locked) return true
      this.locked = true
      try {
        if (check && !(await check())) return false
        this.submitting = true
        this.progress = 0
        // All tabs show the same drafts.
        await inTurn('post', () => this.submitDrafts(type))
        return true
      } finally {
        this.submitting = this.locked = false
      }
    },

    async submitDrafts(type: PostType) {
      const auth = useAuthStore()
      await Promise.all(this.getDrafts(type).map(this.renewIfGone))
      // The content is fixed here: signing a new member in must not change the posts that follow. An item that was only
      // begun, in another tab, stays there.
      const drafts = this.getDrafts(type)
        .filter(({ id }) => this.isComplete(id))
        .map((draft) => ({ draft, content: this.contentOf(draft), written: this.writtenIn(draft) }))

      for (const { draft, content, written } of drafts) {
        this.progress += 50 / drafts.length
        const posted = await this.posting(draft, { ...content, isMember: !!auth.user }).post()
        this.progress += 50 / drafts.length
        const now = this.messages[draft.id]
        const isChanged = !!now && !isSame(this.writtenIn(now), written)
        // Somebody has gone on writing in another tab. The next step there finds that this is out, and says so.
        if (isChanged && !posted.outdated) this.posted.push(posted)
        else this.keepPosted(draft, posted)
        if (posted.outdated) throw new PostedBeforeError()
        const { email } = content
        if (posted.newpassword) {
          await auth.login({ email, password: posted.newpassword }).catch(logFailure('Not signed in'))
        }
      }
    },

    /** What was written for a post that is deleted by now can still go out as a new one. */
    async renewIfGone({ attempt, savedBy, original, ...draft }: Draft) {
      // A visitor can't see all posts. The server will ask for the sign-in.
      if (draft.id < 0 || attempt || !useAuthStore().user) return
      const isGone = await this.$api.message.fetch({ id: draft.id }, false).then(() => false, isRefusal)
      if (!isGone) return
      this.renumber(draft, this.nextId)
    },

    renumber(draft: Draft, id: number) {
      this.setMessage({ ...draft, id })
      this.setAttachmentsForMessage({ id, attachments: this.getAttachments(draft.id) })
      this.clearMessage(draft)
    },

    /** A visitor signs in in another tab, where other drafts may have the same ids. */
    separateDrafts() {
      if (this.locked) return
      for (const draft of Object.values(this.messages))
        if (draft.id < 0 && this.hasContent(draft.id))
          this.renumber(draft, draft.id - Math.ceil(Math.random() * 1e9))
    },

    posting(draft: Draft, content: Content) {
      return new Posting(this.$api, content, draft.attempt, (attempt) =>
        this.setAttempt({ id: draft.id, attempt }),
      )
    },

    setAttempt({ id, attempt }: { id: number; attempt?: Attempt }) {
      if (this.messages[id]) this.messages[id].attempt = attempt
    },

    /** A draft that says something else than what was posted is kept, as a post of its own. */
    keepPosted(draft: Draft, { outdated, ...posted }: Result) {
      this.posted.push(posted)
      if (outdated) this.setAttempt({ id: draft.id })
      else this.clearMessage(draft)
    },
  },
})
