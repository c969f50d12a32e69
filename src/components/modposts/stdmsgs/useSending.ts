import { ownChange, setTo } from '@/components/modmembers/actions/useMemberDecision'
import type { StdMsg } from '@/records/modconfig'
import type { PostEdit } from '@/store/helpers/changedPost'
import { useMembersStore } from '@/store/members'
import { useMessagesStore } from '@/store/messages'
import { useUserStore } from '@/store/user'
import { POSTING_STATUSES } from '@/utils/members'

type Asked = Partial<StdMsg>

const LABELS: Record<string, string> = {
  Approve: 'Send and Approve',
  Reject: 'Send and Reject',
  Leave: 'Send and Leave',
  'Leave Approved Message': 'Send and Leave',
  'Leave Member': 'Send and Leave',
  'Leave Approved Member': 'Send and Leave',
  Delete: 'Send and Delete',
  'Delete Approved Message': 'Send and Delete',
  'Delete Approved Member': 'Send and Delete',
  'Hold Message': 'Send and Hold',
  Edit: 'Save Edit',
}

export const sendLabel = ({ action }: Asked) => LABELS[action ?? ''] ?? 'Send'

const STATUSES: Record<string, string> = {
  MODERATED: 'Moderated',
  DEFAULT: 'Group Settings',
  PROHIBITED: "Can't Post",
  UNMODERATED: 'Unmoderated',
}

/** The posting status that a standard message gives, in words; nothing when it leaves it alone. */
export const statusOf = ({ newmodstatus }: Asked) => STATUSES[newmodstatus ?? '']

const FREQUENCIES: Record<string, { hours: number; words: string }> = {
  DIGEST: { hours: 24, words: 'Every Day' },
  SINGLE: { hours: -1, words: 'Immediately' },
  NONE: { hours: 0, words: 'Never' },
  ANNOUNCEMENT: { hours: 0, words: 'Never' },
}

/** How often a standard message wants the member to get mails; nothing when it leaves that alone. */
export const frequencyOf = ({ newdelstatus }: Asked) => FREQUENCIES[newdelstatus ?? '']

interface Target {
  userid?: number
  messageid?: number
  groupid?: number
}

interface Letter {
  subject: string
  body: string
  /** For an edit: what it changes of the post. */
  changes?: PostEdit
}

/** The progress of the steps that accompany a message. */
export type Steps = Partial<Record<'frequency' | 'status' | 'hold', 'doing' | 'done'>>

/** The steps that have been done, in words. */
export function describeSteps(stdmsg: Asked, { frequency, status, hold }: Steps) {
  return [
    frequency === 'done' && `The email frequency is now ${frequencyOf(stdmsg)?.words}.`,
    status === 'done' && `The moderation status is now ${statusOf(stdmsg)}.`,
    hold === 'done' && 'The post is held.',
  ]
    .filter(Boolean)
    .join(' ')
}

/** Sends a standard message and runs the steps that go with it, tracking the progress of each. */
export function useSending(steps: Steps) {
  const messages = useMessagesStore()
  const members = useMembersStore()
  const users = useUserStore()

  async function mark(step: keyof Steps, work: () => Promise<unknown>) {
    steps[step] = 'doing'
    try {
      await work()
      steps[step] = 'done'
    } finally {
      if (steps[step] === 'doing') steps[step] = undefined
    }
  }

  return async function send(stdmsg: Asked, { userid, messageid, groupid }: Target, letter: Letter) {
    const { subject, body, changes } = letter
    const post = { id: messageid!, groupid: groupid!, subject, body, stdmsgid: stdmsg.id }
    const member = { id: userid!, groupid: groupid!, subject, body, stdmsgid: stdmsg.id }

    const actions: Record<string, () => Promise<unknown>> = {
      Approve: () => messages.approve(post),
      Reject: () => messages.reject(post),
      Leave: () => messages.reply(post),
      'Leave Approved Message': () => messages.reply(post),
      Delete: () => messages.delete(post),
      'Delete Approved Message': () => messages.delete(post),
      'Hold Message': async () => {
        await mark('hold', () => messages.hold({ id: post.id }))
        await messages.reply(post)
      },
      Edit: () => messages.patch({ id: post.id, ...changes }),
      'Leave Member': () => members.reply(member),
      'Leave Approved Member': () => members.reply(member),
      'Delete Approved Member': () => members.delete(member),
    }
    const act = actions[stdmsg.action ?? '']
    // Nothing about the member may change when the message itself can't be sent.
    if (!act) throw new Error(`Unknown action of a standard message: ${stdmsg.action}`)

    const frequency = frequencyOf(stdmsg)
    if (frequency && userid) {
      await mark('frequency', () => users.edit({ id: userid, groupid, emailfrequency: frequency.hours }))
    }
    const { newmodstatus } = stdmsg
    if (newmodstatus && newmodstatus !== 'UNCHANGED' && userid) {
      await mark('status', () => users.edit({ id: userid, groupid, ourPostingStatus: newmodstatus }))
      void ownChange.trigger({ userid, groupid, state: setTo(POSTING_STATUSES, newmodstatus) })
    }
    await act()
  }
}
