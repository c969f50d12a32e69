/*
 * Decides which buttons and which standard messages a moderator is offered for a post. The state
 * of the post on one community picks the set, and an edit under review overrides that state. The
 * fixed buttons come from one table, while the outcome buttons are built from the type of the
 * post. Nothing is carried out here: the result is plain data for whoever draws the buttons.
 */
import type { Message } from '@/records/message'
import type { Outcome } from '@/records/post'
import type { StdMsgAction } from '@/records/modconfig'
import type { IconName } from '@/utils/icons'
import { entryOf } from '@/utils/posts'
import type { Variant } from '../stdmsgs/stdmsgs'

export type FixedAction =
  'approve' | 'reject' | 'delete' | 'hold' | 'release' | 'spam' | 'leave' | 'approveedits' | 'revertedits'

interface Fixed {
  action: FixedAction
  label: string
  icon: IconName
  variant: Variant
}

/**
 * Each entry is checked against Fixed, yet the keys stay known to the compiler, so a misspelt name
 * in buttonsOf is a type error.
 */
const FIXED = {
  approve: { action: 'approve', label: 'Approve', icon: 'check', variant: 'primary' },
  reject: { action: 'reject', label: 'Reject', icon: 'times', variant: 'warning' },
  delete: { action: 'delete', label: 'Delete', icon: 'trash-alt', variant: 'danger' },
  hold: { action: 'hold', label: 'Hold', icon: 'pause', variant: 'warning' },
  spam: { action: 'spam', label: 'Spam', icon: 'ban', variant: 'danger' },
  leave: { action: 'leave', label: 'Blank Reply', icon: 'envelope', variant: 'primary' },
  approveedits: { action: 'approveedits', label: 'Accept Edit', icon: 'check', variant: 'primary' },
  revertedits: { action: 'revertedits', label: 'Reject Edit', icon: 'times', variant: 'danger' },
} as const satisfies Record<string, Fixed>

interface OutcomeButton {
  outcome: Outcome['outcome']
  label: string
  icon: IconName
}

function outcomesOf({ type, outcomes }: Message): OutcomeButton[] {
  // A post that already has an outcome can't be given a second one.
  if (outcomes?.length) return []
  const buttons: OutcomeButton[] = [{ outcome: 'Withdrawn', label: 'Mark as Withdrawn', icon: 'trash-alt' }]
  // Goes in front of Withdrawn. A post of any other type keeps Withdrawn as its only button.
  if (type === 'Offer') buttons.unshift({ outcome: 'Taken', label: 'Mark as TAKEN', icon: 'check' })
  if (type === 'Wanted') buttons.unshift({ outcome: 'Received', label: 'Mark as RECEIVED', icon: 'check' })
  return buttons
}

interface Buttons {
  main: Fixed[]
  secondary: Fixed[]
  outcomes: OutcomeButton[]
  /** The actions of the standard messages that are offered. */
  actions: StdMsgAction[]
}

interface ButtonOptions {
  /** The community that the buttons act on, if the moderator looks at only one. */
  groupid?: number
  /**
   * Set when an edit is to be decided on, whatever the state of the post.
   */
  editreview?: boolean
  /**
   * Set when the poster may not post: it takes away approval, both as a button and as a standard
   * message.
   */
  cantpost?: boolean
}

/** What a moderator can do with a post, by its state on the community that the buttons act on. */
export function buttonsOf(message: Message, { groupid, editreview, cantpost }: ButtonOptions): Buttons {
  // Undefined when no entry is found, and then the post gets no buttons, as at the very end.
  const state = entryOf(message, groupid)?.collection
  const { approve, reject, delete: remove, hold, spam, leave, approveedits, revertedits } = FIXED

  // Has to come before the states: an edited post that is live would otherwise get the buttons of
  // a live post, with no way to accept or reject the edit.
  if (editreview) return { main: [approveedits, revertedits], secondary: [leave], outcomes: [], actions: [] }
  if (state === 'Pending') {
    // A post that is already held loses only the Hold button. The standard messages for holding
    // stay on offer.
    return {
      main: cantpost ? [reject] : [approve, reject],
      secondary: message.heldby ? [remove, spam] : [remove, hold, spam],
      outcomes: [],
      actions: [
        'Reject',
        'Leave',
        'Delete',
        'Edit',
        'Hold Message',
        ...(cantpost ? [] : ['Approve' as const]),
      ],
    }
  }
  if (state === 'Approved') {
    return {
      main: [leave],
      secondary: [remove, spam],
      outcomes: outcomesOf(message),
      actions: ['Leave Approved Message', 'Delete Approved Message', 'Edit'],
    }
  }
  // A rejected post ends here, as does one in any other collection.
  return { main: [], secondary: [], outcomes: [], actions: [] }
}
