import type { Flag } from './common'
import type { User } from './user'

/** What sending a standard message does to the post or the member. */
export type StdMsgAction =
  | 'Approve'
  | 'Reject'
  | 'Leave'
  | 'Edit'
  | 'Hold Message'
  | 'Delete'
  | 'Delete Approved Message'
  | 'Leave Approved Message'
  | 'Delete Approved Member'
  | 'Leave Approved Member'
  /** A free mail to a member; no stored message has it. */
  | 'Leave Member'

/** A ready-made reply that a moderator sends from a post or a member with one press. */
export interface StdMsg {
  id: number
  configid: number
  title: string
  action?: StdMsgAction | null
  edittext?: 'Unchanged' | 'Correct Case'
  autosend?: 0 | 1
  rarelyused?: 0 | 1
  newmodstatus?: 'UNCHANGED' | 'MODERATED' | 'DEFAULT' | 'PROHIBITED' | 'UNMODERATED'
  newdelstatus?: 'UNCHANGED' | 'DIGEST' | 'NONE' | 'SINGLE' | 'ANNOUNCEMENT'
  subjpref?: string | null
  subjsuff?: string | null
  insert?: 'Top' | 'Bottom'
  body?: string | null
}

/** Who gets a blind copy of the standard messages of a section. */
export type CopyTo = 'Nobody' | 'Me' | 'Specific'

/** A named set of standard messages, with the settings by which they are sent. */
export interface ModConfig {
  id: number
  name: string
  /** Absent for the standard configurations. */
  createdby?: number | null
  /** Only its creator may change it. */
  protected?: Flag
  /** The moderators who use it on a group. */
  using?: { id: number; fullname: string; userid: number }[]
  cansee?: 'Created' | 'Default' | 'Shared'
  sharedby?: Pick<User, 'id' | 'displayname'>
  sharedon?: { id: number; namedisplay: string }
  stdmsgs: StdMsg[]
  /** The ids of the standard messages in the order of their buttons, as JSON. */
  messageorder?: string | null
  chatread?: Flag
  fromname?: 'My name' | 'Groupname Moderator'
  coloursubj?: Flag
  subjlen?: string | null
  /** The pattern of a well-formed subject. */
  subjreg?: string | null
  network?: string | null
  ccrejectto?: CopyTo
  ccrejectaddr?: string | null
  ccfollowupto?: CopyTo
  ccfollowupaddr?: string | null
  ccfollmembto?: CopyTo
  ccfollmembaddr?: string | null
}
