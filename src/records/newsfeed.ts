import type { Stored, Time } from './common'
import type { CommunityEvent, Volunteering } from './happening'
import type { Attachment } from './message'
import type { Story } from './story'
import type { User } from './user'

/** The feed's radius: metres, a distance that the server chooses, or 0 for anywhere. */
export type FeedArea = 'nearby' | 1609 | 3218 | 8046 | 16093 | 32186 | 80467 | 0

/** A thread, or a reply in one. */
export interface NewsItem extends Stored {
  id: number
  /** There may be types that the app doesn't know. Those of volunteers' notices begin with "ReferTo". */
  type: string
  /** Emoji are encoded. Of a poster, a JSON text that describes it. */
  message?: string | null
  /** Markup, to be sanitised before it is shown. It is shown in place of the message. */
  html?: string | null
  /** On a page of the feed. An item fetched by itself has the author's record. */
  userid?: number
  user?: User
  added: Time
  timestamp?: Time
  /** The item's own id if it is a thread. */
  threadhead: number
  replyto?: number | null
  /** Oldest first. */
  replies?: NewsItem[]
  visible?: boolean
  hidden?: boolean
  hiddenby?: number | null
  deleted?: Time | boolean | null
  deletedby?: number | null
  /** Takes no more replies. */
  closed?: boolean
  unfollowed?: boolean
  loved?: boolean
  loves?: number
  /** Only there when asked for. */
  lovelist?: User[]
  image?: Attachment | null
  /** Of a web page that the text links to. */
  preview?: { url: string; title?: string; description?: string; image?: string } | null
  communityevent?: CommunityEvent
  volunteering?: Volunteering
  story?: Story
}

/** Something that has happened for the person signed in. */
export interface Notification extends Stored {
  id: number
  /** There may be types that the app doesn't know. */
  type: string
  seen: boolean
  timestamp: Time
  fromuser?: User
  newsfeed?: Pick<NewsItem, 'id' | 'type' | 'message'>
  noticeboard?: { name?: string | null }
  url?: string | null
  title?: string | null
  text?: string | null
}
