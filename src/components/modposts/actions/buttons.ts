import type { Message, Outcome } from '@/records/message'
import type { ModConfig, StdMsg, StdMsgAction } from '@/records/modconfig'
import type { IconName } from '@/utils/icons'
import { entryOf } from '@/utils/posts'
import { copyStdMsgs, type Variant } from '../stdmsgs/stdmsgs'

export type FixedAction =
  'approve' | 'reject' | 'delete' | 'hold' | 'release' | 'spam' | 'leave' | 'approveedits' | 'revertedits'

interface Fixed {
  action: FixedAction
  label: string
  icon: IconName
  variant: Variant
}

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
  if (outcomes?.length) return []
  const buttons: OutcomeButton[] = [{ outcome: 'Withdrawn', label: 'Mark as Withdrawn', icon: 'trash-alt' }]
  if (type === 'Offer') buttons.unshift({ outcome: 'Taken', label: 'Mark as TAKEN', icon: 'check' })
  if (type === 'Wanted') buttons.unshift({ outcome: 'Received', label: 'Mark as RECEIVED', icon: 'check' })
  return buttons
}

interface Buttons {
  fixed: Fixed[]
  outcomes: OutcomeButton[]
  /** The actions of the standard messages that are offered. */
  actions: StdMsgAction[]
}

interface Place {
  /** The community that the buttons act on, if the moderator looks at only one. */
  groupid?: number
  editreview?: boolean
  cantpost?: boolean
}

/** What a moderator can do with a post, by its state on the community that the buttons act on. */
export function buttonsOf(message: Message, { groupid, editreview, cantpost }: Place): Buttons {
  const state = entryOf(message, groupid)?.collection
  const { approve, reject, delete: remove, hold, spam, leave, approveedits, revertedits } = FIXED

  if (editreview) return { fixed: [approveedits, revertedits, leave], outcomes: [], actions: [] }
  if (state === 'Pending') {
    return {
      fixed: [...(cantpost ? [] : [approve]), reject, remove, ...(message.heldby ? [] : [hold]), spam],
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
      fixed: [leave, remove, spam],
      outcomes: outcomesOf(message),
      actions: ['Leave Approved Message', 'Delete Approved Message', 'Edit'],
    }
  }
  return { fixed: [], outcomes: [], actions: [] }
}

/** The standard messages that fit, in the order of their buttons; the rare ones wait until they are asked for. */
export function stdMsgsFor(config: ModConfig | undefined, actions: StdMsgAction[]) {
  const all = config ? copyStdMsgs(config).filter(({ action }) => action && actions.includes(action)) : []
  const isRare = ({ rarelyused }: StdMsg) => !!parseInt(String(rarelyused ?? 0))
  return { all, frequent: all.filter((stdmsg) => !isRare(stdmsg)) }
}
