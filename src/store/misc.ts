import { defineStore } from 'pinia'
import type { Reply } from '@/phone'
import type { SendAttempt } from '@/records/chat'
import type { BoundingBox } from '@/records/group'
import type { PostType } from '@/records/post'

/** `attempt` is the last one, for as long as its outcome is unknown. */
export type WaitingReply = Reply & { attempt?: SendAttempt }

/** What somebody has typed in a field that held `prepared`. */
interface KeptText {
  text: string
  prepared: string
  /** In milliseconds since 1970. */
  typedAt: number
}

/** Choices about the display. They stay on the device, whoever signs in. A new key adds a line here and to `DISPLAY`. */
interface DisplayValues {
  /** Whether the moderators' console is on show. */
  tendrix: boolean
  enternewline: boolean
  /** In the console: whether Enter sends a chat message. */
  enternewlinetx: boolean
  hidepostmap: boolean
  /** Whether a chat's header is collapsed. */
  chatinfoheader: boolean
  dashboardShowInfo: 'week' | 'month' | 'year' | 'custom'
  tendrixMessagesApprovedSummary: boolean
  /** Whether a help box is hidden. */
  [key: `help-${string}`]: boolean
}

const DISPLAY: Record<keyof DisplayValues, true> = {
  tendrix: true,
  enternewline: true,
  enternewlinetx: true,
  hidepostmap: true,
  chatinfoheader: true,
  dashboardShowInfo: true,
  tendrixMessagesApprovedSummary: true,
}

const isDisplayChoice = (key: string) => key in DISPLAY || key.startsWith('help-')

/**
 * Every other key with the type of its value. They are forgotten when the person changes. One that holds what somebody
 * writes is also named in `SHARED` of `plugins/shareWithTabs`, so that all tabs show the same.
 */
export interface MiscValues extends DisplayValues {
  lasthomepage: 'mygroups' | 'news' | 'myposts'
  lastaboutmeask: number
  /** The area to which the map of posts is locked. */
  postmaparea: BoundingBox
  postType: PostType | 'All'
  /** When the request to share a post was last declined, in milliseconds since 1970. */
  sharemodal: number
  cakeasked: boolean
  /** The key with which an address was confirmed last. The server takes each only once. */
  confirmedkey: string
  /** The configuration that is open in the moderators' settings. */
  settingsconfig: number
  /** When, in milliseconds since 1970. */
  microvolunteeringinviteaccepted: number
  lastaffiliationask: number
  /** When the last small task was handed out, or the start of the next day once a run has ended. */
  microvolunteeringlastask: number
  /** The chats in which the question about a hand-over was turned down. */
  nothandover: number[]
  /** The unsent text of a chat. */
  [key: `chatdraft-${number}`]: string
  /** A chat's text that was sent without an answer from the server. */
  [key: `chatunconfirmed-${number}`]: SendAttempt
  /** Replies typed into notifications that are not sent yet. */
  replies: WaitingReply[]
  /** By its form and field, until it is sent. */
  [key: `typed-${string}`]: KeptText
  [key: `groupselect-${string}`]: number | null
}

export type MiscKey = keyof MiscValues

interface MiscState {
  time: number | null
  values: Partial<MiscValues>
}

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
        if (!isDisplayChoice(key)) delete this.values[key as MiscKey]
      }
    },
  },
})
