/*
 * Describes the fields of a configuration as data and sorts its standard messages into sections.
 * An entry ties a field of the record to its texts and, where needed, to a control. The lock is
 * kept apart from the general fields. A section joins the actions that belong to it with the two
 * fields for its blind copies, and its list of actions has the form that `useMessageOrder` and
 * `stdMsgFields` accept.
 */
import type { ModConfig, StdMsgAction } from '@/records/modconfig'
import { settings } from '@/utils/settings'

/** One field of a configuration. */
export interface ConfigSetting {
  /**
   * Tied to the record's type, so a field that is renamed there fails to compile here.
   */
  name: keyof ModConfig
  label: string
  description?: string
  type?: 'input' | 'textarea' | 'toggle' | 'select'
  /** For a textarea. */
  rows?: number
  /**
   * What the toggle says, which need not be what is stored: `fromname` reads 'Own Name' but is
   * stored as 'My name'.
   */
  toggleChecked?: string
  toggleUnchecked?: string
  /** For a toggle that is stored as one of two texts. */
  valueChecked?: string
  valueUnchecked?: string
  options?: { value: string; text: string }[]
}

/**
 * '$groupname' and '$network' stand in ordinary quotes and reach the reader as they are. The
 * description of `subjreg` is a template, filled in once when the module loads.
 */
export const GENERAL_SETTINGS: ConfigSetting[] = [
  {
    name: 'name',
    label: 'Name',
    description:
      "This is the name of this collection of standard messages.  It appears when you're choosing which collection to apply to your community.",
  },
  {
    name: 'chatread',
    label: 'Leave chat unread?',
    description:
      "When you send a standard message it will go in the chat between that member and the group mods.  If this setting is 'Leave as unread' then it will be mailed to other mods and they will see it as unread in chat (i.e. with a red number).  If this setting is 'Mark as read', then they will still be able to see it in the chat, but it won't get mailed and it won't be unread.",
    type: 'toggle',
    toggleChecked: 'Mark as read',
    toggleUnchecked: 'Leave as unread',
  },
  {
    name: 'fromname',
    label: "'From:' name in messages",
    description: "You can choose whether the mod's own name is used in standard messages.",
    type: 'toggle',
    toggleChecked: 'Own Name',
    toggleUnchecked: '$groupname Moderator',
    valueChecked: 'My name',
    valueUnchecked: 'Groupname Moderator',
  },
  {
    name: 'coloursubj',
    label: 'Colour-code subjects?',
    description: 'Whether subjects are coded green/red based to indicate that they are correctly formatted.',
    type: 'toggle',
    toggleChecked: 'Yes',
    toggleUnchecked: 'No',
  },
  {
    name: 'subjlen',
    label: 'Subject length warning',
    description: 'Keeping subject lines short is better for small screens.',
  },
  {
    name: 'subjreg',
    label: 'Regular expression for colour-coding',
    description: `Regular expressions can be difficult; test changes at ${settings.regexTester}`,
  },
  {
    name: 'network',
    label: '$network substitution string',
    description: "Normally you'd leave this set to Trovana or blank (same thing).",
  },
]

/**
 * `useEditedConfig` applies the lock to moderators other than the one in `createdby`, so the
 * creator can still open it again.
 */
export const LOCK_SETTING: ConfigSetting = {
  name: 'protected',
  label: 'Locked against changes?',
  description: 'You can set this read-only so that only the person who created it can make changes',
  type: 'toggle',
  toggleChecked: 'Locked',
  toggleUnchecked: 'Unlocked',
}

/** The standard messages of one kind of page, and the fields that say who gets a blind copy of them. */
export interface StdMsgSet {
  /**
   * Must belong to the same kind as `addr`: the two unions are independent, so the compiler
   * accepts a mixed pair.
   */
  cc: 'ccrejectto' | 'ccfollowupto' | 'ccfollmembto'
  addr: 'ccrejectaddr' | 'ccfollowupaddr' | 'ccfollmembaddr'
  types: StdMsgAction[]
}

/**
 * The keys are the names of the sections. 'Edit' stands in two of them, so filtering by these
 * types puts such a message under both pending and approved messages. A change to its place in one
 * shows in the other as well, because the sections share one order.
 */
export const SETS: Record<string, StdMsgSet> = {
  'Pending Messages': {
    cc: 'ccrejectto',
    addr: 'ccrejectaddr',
    types: ['Approve', 'Reject', 'Leave', 'Delete', 'Edit', 'Hold Message'],
  },
  'Approved Messages': {
    cc: 'ccfollowupto',
    addr: 'ccfollowupaddr',
    types: ['Leave Approved Message', 'Delete Approved Message', 'Edit'],
  },
  'Approved Members': {
    cc: 'ccfollmembto',
    addr: 'ccfollmembaddr',
    types: ['Leave Approved Member', 'Delete Approved Member'],
  },
}
