import { useMergedEdit } from '@/composables/useMergedEdit'
import type { ModeratedUser } from '@/records/member'
import type { StdMsg } from '@/records/modconfig'
import { useUserStore } from '@/store/user'
import { frequencyOf, statusOf } from './useSending'

interface Settings {
  status?: string
  /** In hours. */
  frequency?: number
}

const FIELDS = { status: 'posting status', frequency: 'email frequency' } as const

/**
 * For a standard message that also changes a member's settings on a community. Resolves to whether it may go: if
 * somebody else has changed the same setting since the message was opened, it asks.
 */
export function useSettingsCheck(stdmsg: Partial<StdMsg>, user?: ModeratedUser, groupid?: number) {
  const users = useUserStore()
  const merge = useMergedEdit<Settings>('member', FIELDS)

  function settingsOf(person?: ModeratedUser): Settings | undefined {
    const membership = person?.memberof?.find(({ id }) => id === groupid)
    if (!membership) return undefined
    const { ourpostingstatus, emailfrequency } = membership
    return {
      status: statusOf({ newmodstatus: ourpostingstatus ?? 'MODERATED' }),
      frequency: emailfrequency,
    }
  }

  const shown = settingsOf(user)
  const mine: Settings = { status: statusOf(stdmsg), frequency: frequencyOf(stdmsg)?.hours }
  const before = { ...shown }
  for (const field of Object.keys(FIELDS) as (keyof Settings)[]) {
    // The message also sends a setting that the member had already, so that one must not count as unchanged.
    if (mine[field] === undefined || mine[field] === before[field]) delete before[field]
  }

  return async function mayChange(userid?: number) {
    if (!shown || !userid || !(statusOf(stdmsg) || frequencyOf(stdmsg))) return true
    await users.reread(userid)
    return !!(await merge(before, mine, settingsOf(users.get(userid))))
  }
}
