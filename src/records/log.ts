import type { Time } from './common'
import type { Message } from './message'
import type { User } from './user'

interface LogGroup {
  id: number
  nameshort: string
  namedisplay: string
}

/** Somebody in a log. The groups help to name the one that an entry gives only by its id. */
export interface LogUser extends Pick<User, 'id' | 'displayname' | 'email' | 'systemrole'> {
  applied?: LogGroup[]
  memberof?: LogGroup[]
}

export interface LogMessage extends Pick<Message, 'id' | 'type' | 'subject' | 'deleted' | 'sourceheader'> {
  /** Where it was sent, if it came by mail. */
  envelopeto?: string | null
  fromuser?: LogUser | null
  groups?: (LogGroup & { collection: string })[]
}

/** Something that happened to a member, a post, a group or a configuration. */
export interface Log {
  id: number
  timestamp: Time
  /** Group, Message, User, Config, StdMsg or Chat; there may be kinds that the app doesn't know. */
  type: string
  subtype: string
  /** What it says depends on the kind. */
  text?: string | null
  /** Whom it concerns, and who did it. */
  user?: LogUser
  byuser?: LogUser
  group?: LogGroup
  /** Comes in the place of `group`. */
  groupid?: number
  /** Stays when the post is gone. */
  msgid?: number
  message?: LogMessage
  stdmsg?: { id: number; title: string }
  config?: { id: number; name: string }
}
