import { defineStore } from 'pinia'
import { APIError } from '@/api/errors'
import type { Location } from '@/records/location'
import type { Attachment, PostType } from '@/records/message'
import { useAuthStore } from './auth'

/** A post that is being written. One that goes out again keeps its id; a new one has a negative id. */
export interface Draft {
  id: number
  type: PostType
  item: string | null
  description: string | null
  availablenow?: number
  /** Whose post goes out again: it is for nobody else. */
  savedBy?: number
  changed?: number
}

interface Posted {
  id: number
  groupid?: number
  /** An account was made for the poster. */
  newuser?: number
  newpassword?: string
}

interface ComposeState {
  email: string | null
  postcode: Location | null
  /** The community's id. */
  group: number | null
  messages: Record<number, Draft>
  attachments: Record<number, Attachment[]>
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
    progress: 0,
    uploading: false,
  }),

  // Uploads and posting don't survive a restart.
  saved: ({ uploading, progress, ...written }) => written,

  getters: {
    getMessage: (state) => (id: number) => state.messages[id] as Draft | undefined,
    getAttachments: (state) => (id: number) => [...(state.attachments[id] ?? [])],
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

    addAttachment({ id, attachment }: { id: number; attachment: Attachment }) {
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

    /** Posts the drafts of a type. Each leaves once it is posted, so that another try posts only the rest. */
    async submit({ type }: { type: PostType }): Promise<Posted[]> {
      const auth = useAuthStore()
      const email = this.email ?? auth.user?.email ?? ''
      const drafts = Object.values(this.messages).filter(
        (draft) => draft.type === type && (!draft.savedBy || draft.savedBy === auth.user?.id),
      )
      const results: Posted[] = []
      this.progress = 0

      for (const draft of drafts) {
        const id = await this.upload(draft, email)
        this.progress += 50 / drafts.length
        const posted = await this.post(id, email, id !== draft.id)
        this.progress += 50 / drafts.length
        this.clearMessage(draft)
        results.push(posted)
        if (posted.newpassword) await auth.login({ email, password: posted.newpassword })
      }
      return results
    },

    /** Brings a draft to the server, where it waits to be posted. */
    async upload({ id, type, item, description, availablenow = 1 }: Draft, email: string): Promise<number> {
      const post = {
        msgtype: type,
        item: item ?? undefined,
        textbody: description,
        location: this.postcode?.name,
        attachments: this.getAttachments(id).map((photo) => photo.id),
        availablenow,
        availableinitially: availablenow,
      }
      // A visitor can't change an existing post.
      if (id > 0 && useAuthStore().user) {
        await this.$api.message.save({ id, ...post })
        return id
      }
      return (await this.$api.message.put({ ...post, groupid: this.group ?? undefined, email })).id
    },

    async post(id: number, email: string, isNew: boolean): Promise<Posted> {
      try {
        const { groupid, newuser, newpassword } = await this.$api.message.joinAndPost(id, email)
        return { id, groupid, newuser, newpassword }
      } catch (error) {
        // What is refused would stay among the member's posts, once more with each try.
        if (isNew && useAuthStore().user && error instanceof APIError) {
          await this.$api.message.del(id).catch(() => {})
        }
        throw error
      }
    },
  },
})
