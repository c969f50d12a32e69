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

const FIELDS = { status: 'posting status', frequency: 'email frequency' }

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

  const before = settingsOf(user)
  const status = statusOf(stdmsg)
  const frequency = frequencyOf(stdmsg)?.hours

  return async function mayChange(userid?: number) {
    if (!before || !userid || !(status || frequencyOf(stdmsg))) return true
    await users.reread(userid)
    const mine = { status: status ?? before.status, frequency: frequency ?? before.frequency }
    return !!(await merge(before, mine, settingsOf(users.get(userid))))
  }
}
