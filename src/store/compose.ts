import { defineStore } from 'pinia'
import { isNetworkError, isRefusal } from '@/api/errors'
import type { Location } from '@/records/location'
import type { Attachment, PostType } from '@/records/message'
import { untwem } from '@/utils/emoji'
import { logFailure } from '@/utils/logFailure'
import { useAuthStore } from './auth'

/** A post that is being written. One that goes out again keeps its id; a new one has a negative id. */
export interface Draft {
  id: number
  type: PostType
  item: string | null
  description: string | null
  availablenow?: number
  /** The owner of a repost; nobody else may submit it. */
  savedBy?: number
  /** The id of its copy on the server, from a try whose result is not known. */
  sentAs?: number
  changed?: number
}

export interface Posted {
  id: number
  /** The password of the account that was made for the poster. */
  newpassword?: string
}

interface ComposeState {
  email: string | null
  postcode: Location | null
  /** The community's id. */
  group: number | null
  messages: Record<number, Draft>
  attachments: Record<number, Attachment[]>
  submitting: boolean
  /** What has gone out and has not been shown yet. */
  posted: Posted[]
  /** How much of the drafts is posted, in percent. */
  progress: number
  /** A photo is being uploaded, so submitting has to wait. */
  uploading: boolean
}

const STALE = 30 * 24 * 60 * 60 * 1000

const blank = (id: number, type: PostType): Draft => ({ id, type, item: null, description: null })

export const useComposeStore = defineStore('compose', {
  state: (): ComposeState => ({
    email: null,
    postcode: null,
    group: null,
    messages: {},
    attachments: {},
    submitting: false,
    posted: [],
    progress: 0,
    uploading: false,
  }),

  // Uploads and posting don't survive a restart, and a password is never stored.
  saved: ({ uploading, submitting, posted, progress, ...written }) => written,

  getters: {
    getMessage: (state) => (id: number) => state.messages[id] as Draft | undefined,
    getAttachments: (state) => (id: number) => [...(state.attachments[id] ?? [])],
    /** Reposts come first, then new drafts in the order in which they were added. */
    getDrafts: (state) => (type: PostType) =>
      Object.values(state.messages).filter(
        (draft) => draft.type === type && (!draft.savedBy || draft.savedBy === useAuthStore().user?.id),
      ),
    /** The id for a new draft. */
    nextId: (state) => Math.min(-1, ...Object.keys(state.messages).map(Number)) - 1,
    /** The drafts changed after a time (milliseconds since 1970), with their place, and what is being posted. */
    writtenSince: (state) => (time: number) => {
      const drafts = Object.values(state.messages).filter(({ changed = 0 }) => changed > time)
      const { postcode, group, submitting, posted, progress, uploading } = state
      return {
        messages: Object.fromEntries(drafts.map((draft) => [draft.id, draft])),
        attachments: Object.fromEntries(drafts.map(({ id }) => [id, state.attachments[id] ?? []])),
        ...(drafts.length && { postcode, group }),
        ...{ submitting, posted, progress, uploading },
      }
    },
    /** A draft as the server takes it. */
    fieldsOf: (state) => (draft: Draft) => ({
      msgtype: draft.type,
      item: untwem(draft.item?.trim() ?? ''),
      textbody: untwem(draft.description?.trim() ?? ''),
      location: state.postcode?.name,
      groupid: state.group ?? undefined,
      attachments: (state.attachments[draft.id] ?? []).map((photo) => photo.id),
      availablenow: draft.availablenow ?? 1,
      availableinitially: draft.availablenow ?? 1,
    }),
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

    clearMessages() {
      this.messages = {}
      this.attachments = {}
    },

    /** Removes drafts that haven't changed for a month. */
    prune() {
      for (const { id, changed = 0 } of Object.values(this.messages)) {
        if (changed < Date.now() - STALE) this.clearMessage({ id })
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

    /** Posts the drafts of a type. Each moves to `posted` once it is out, so that another try posts only the rest. */
    async submit({ type }: { type: PostType }) {
      if (this.submitting) return
      const auth = useAuthStore()
      const email = this.email ?? auth.user?.email ?? ''
      const drafts = this.getDrafts(type)
      this.submitting = true
      this.progress = 0

      try {
        for (const draft of drafts) {
          this.progress += 50 / drafts.length
          const posted = await this.post(draft, email)
          this.progress += 50 / drafts.length
          this.clearMessage(draft)
          this.posted.push(posted)
          if (posted.newpassword) {
            await auth.login({ email, password: posted.newpassword }).catch(logFailure('Not signed in'))
          }
        }
      } finally {
        this.submitting = false
      }
    },

    async post(draft: Draft, email: string): Promise<Posted> {
      const signedIn = !!useAuthStore().user
      if (draft.id > 0 && signedIn) {
        await this.$api.message.save({ id: draft.id, ...this.fieldsOf(draft) })
        return this.publish(draft.id, email)
      }

      const resumed = draft.sentAs && (await this.resume(draft, draft.sentAs))
      if (resumed === 'posted') return { id: draft.sentAs! }
      const id = resumed
        ? draft.sentAs!
        : (await this.$api.message.put({ ...this.fieldsOf(draft), email })).id
      this.setSentAs(draft.id, id)
      try {
        return await this.publish(id, email)
      } catch (error) {
        // A visitor can't change the server's copy, so it is given up when it was certainly not posted.
        if (isRefusal(error) || (!signedIn && !resumed && isNetworkError(error))) {
          this.setSentAs(draft.id, undefined)
          if (signedIn) await this.$api.message.del(id).catch(logFailure('Refused draft not deleted'))
        }
        throw error
      }
    },

    /** Finds out what became of an earlier try, and updates the server's copy if that still waits there. */
    async resume(draft: Draft, id: number): Promise<'posted' | 'waiting' | undefined> {
      // A visitor can't see the copy. Publishing the same copy again still makes one post.
      if (!useAuthStore().user) return 'waiting'
      try {
        if (!(await this.$api.message.fetch({ id })).isdraft) return 'posted'
      } catch (error) {
        if (isRefusal(error)) return undefined
        throw error
      }
      await this.$api.message.save({ id, ...this.fieldsOf(draft) })
      return 'waiting'
    },

    async publish(id: number, email: string): Promise<Posted> {
      const { newpassword } = await this.$api.message.joinAndPost(id, email)
      return { id, newpassword }
    },

    setSentAs(id: number, sentAs?: number) {
      if (this.messages[id]) this.messages[id].sentAs = sentAs
    },
  },
})
