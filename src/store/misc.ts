import { defineStore } from 'pinia'
import type { Reply } from '@/phone'
import type { SendAttempt } from '@/records/chat'
import type { BoundingBox } from '@/records/group'
import type { PostType } from '@/records/post'

/** `attempt` is the last one, for as long as its outcome is unknown. */
export type WaitingReply = Reply & { attempt?: SendAttempt }

/**
 * Every key with the type of its value. A new key adds a line here. One that holds what somebody writes is also named
 * in `SHARED` of the persistence plugin, so that all tabs show the same.
 */
export interface MiscValues {
  /** Whether the moderators' console is on show. */
  tendrix: boolean
  enternewline: boolean
  lasthomepage: 'mygroups' | 'news' | 'myposts'
  lastaboutmeask: number
  hidepostmap: boolean
  /** The area to which the map of posts is locked. */
  postmaparea: BoundingBox
  postType: PostType | 'All'
  /** When the request to share a post was last declined, in milliseconds since 1970. */
  sharemodal: number
  cakeasked: boolean
  /** The configuration that is open in the moderators' settings. */
  settingsconfig: number
  /** When, in milliseconds since 1970. */
  microvolunteeringinviteaccepted: number
  lastaffiliationask: number
  /** When the last small task was handed out, or the start of the next day once a run has ended. */
  microvolunteeringlastask: number
  dashboardShowInfo: 'week' | 'month' | 'year' | 'custom'
  tendrixMessagesApprovedSummary: boolean
  /** In the console: whether Enter sends a chat message. */
  enternewlinetx: boolean
  /** Whether a chat's header is collapsed. */
  chatinfoheader: boolean
  /** The chats in which the question about a hand-over was turned down. */
  nothandover: number[]
  /** The unsent text of a chat. */
  [key: `chatdraft-${number}`]: string
  /** A chat's text that was sent without an answer from the server. */
  [key: `chatunconfirmed-${number}`]: SendAttempt
  /** Replies typed into notifications that are not sent yet. */
  replies: WaitingReply[]
  /** Whether a help box is hidden. */
  [key: `help-${string}`]: boolean
  [key: `groupselect-${string}`]: number | null
}

export type MiscKey = keyof MiscValues

interface MiscState {
  time: number | null
  values: Partial<MiscValues>
}

// Display preferences stay on the device; everything else is cleared when the person changes.
const DISPLAY_CHOICES =
  /^(tendrix|enternewline|enternewlinetx|hidepostmap|chatinfoheader|dashboardShowInfo|tendrixMessagesApprovedSummary|help-.*)$/

/** Small flags and choices by key, and the clock that makes screens work out times again. */
export const useMiscStore = defineStore('misc', {
  state: (): MiscState => ({ time: null, values: {} }),

  saved: (state) => state,

  getters: {
    get:
      (state) =>
      <Key extends MiscKey>(key: Key) =>
        (state.values[key] ?? undefined) as NonNullable<MiscValues[Key]> | undefined,
  },

  actions: {
    set<Key extends MiscKey>({ key, value }: { key: Key; value: MiscValues[Key] | undefined }) {
      this.values[key] = value
    },

    setTime() {
      this.time = Date.now()
    },

    forgetPerson() {
      for (const key of Object.keys(this.values)) {
        if (!DISPLAY_CHOICES.test(key)) delete this.values[key as MiscKey]
      }
    },
  },
})
