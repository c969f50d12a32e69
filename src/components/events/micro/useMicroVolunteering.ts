import { useMe } from '@/composables/useMe'
import { useMiscValue } from '@/composables/useMiscValue'
import type { Message } from '@/records/message'
import type { Task } from '@/records/microvolunteering'
import { useAccountStore } from '@/store/account'
import { useMessagesStore } from '@/store/messages'
import { useMicrovolunteeringStore } from '@/store/microvolunteering'
import { dayjs } from '@/utils/dates'

/** A task with all that is needed to show it. */
export type ReadyTask = Exclude<Task, { type: 'CheckMessage' }> | { type: 'CheckMessage'; message: Message }

/** The requests that the prompt and its two dialogs share. */
export function useMicroVolunteering() {
  const tasks = useMicrovolunteeringStore()
  const messages = useMessagesStore()
  const account = useAccountStore()
  const { myid } = useMe()
  const lastAsk = useMiscValue('microvolunteeringlastask')
  const acceptedAt = useMiscValue('microvolunteeringinviteaccepted')

  /** Resolves to null when the server has nothing that can be shown. */
  async function fetchTask(): Promise<ReadyTask | null> {
    const task = await tasks.challenge({ types: ['CheckMessage', 'PhotoRotate'] })
    if (!task) return null
    // The member may have put the tasks off until tomorrow while this one was on its way.
    lastAsk.value = Math.max(Date.now(), lastAsk.value ?? 0)
    if (task.type !== 'CheckMessage') {
      return ['SearchTerm', 'PhotoRotate', 'Facebook'].includes(task.type) ? task : null
    }
    await messages.fetch({ id: task.msgid })
    const message = messages.get(task.msgid)
    // A copy, so that the post stays as it is while it is being judged.
    return message ? { type: task.type, message: JSON.parse(JSON.stringify(message)) } : null
  }

  async function setTrustLevel(trustlevel: 'Basic' | 'Declined') {
    if (!myid.value) return false
    await account.setTrustLevel(trustlevel)
    if (trustlevel === 'Basic') acceptedAt.value = Date.now()
    return true
  }

  const askTomorrow = () => (lastAsk.value = dayjs().add(1, 'day').startOf('day').valueOf())

  return { lastAsk, askTomorrow, fetchTask, setTrustLevel }
}
