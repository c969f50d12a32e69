import { computed } from 'vue'
import { useSendMessage } from '@/components/chat/useSendMessage'
import { useMe } from '@/composables/useMe'
import type { SendAttempt } from '@/records/chat'
import type { Message } from '@/records/message'
import { useChatsStore } from '@/store/chats'
import { useMembershipsStore } from '@/store/memberships'
import { useMessagesStore } from '@/store/messages'
import { useReplyStore, type Reply } from '@/store/reply'
import { untwem } from '@/utils/emoji'
import { posterIdOf } from '@/utils/posts'

/** For one's chat with a poster. To open it, one must be in a community of the post. */
export function usePosterChat() {
  const messages = useMessagesStore()
  const memberships = useMembershipsStore()
  const chats = useChatsStore()
  const reply = useReplyStore()
  const { myid, myGroup, fetchMe } = useMe()

  // Kept in the store, so that a reply that may have arrived is looked for after a restart too.
  const unconfirmed = computed({ get: () => reply.unconfirmed, set: reply.setUnconfirmed })
  const { send, findEarlier } = useSendMessage(unconfirmed)

  async function joinIfNeeded({ groups }: Message) {
    const last = groups?.at(-1)
    if (!last) return
    await fetchMe(['groups'])
    if (groups?.some(({ groupid }) => myGroup(groupid))) return
    await memberships.joinGroup({ userid: myid.value!, groupid: last.groupid })
  }

  async function findPoster(id: number) {
    if (!messages.get(id)?.fromuser) await messages.fetch({ id })
    const post = messages.get(id)
    const userid = post && posterIdOf(post)
    if (!userid) throw new Error('The poster is not known')
    return userid
  }

  async function openChat(id: number) {
    const userid = await findPoster(id)
    await joinIfNeeded(messages.get(id)!)
    return chats.openChatToUser({ userid })
  }

  /**
   * Resolves to the id of the chat that the reply is in, or to nothing if it isn't wanted any more by the time it would
   * go out. `sentSince` is for a reply that another tab or an earlier page may have sent since then.
   */
  async function sendToPoster({ id, text }: Reply, sentSince?: number, isWanted?: () => boolean) {
    const content = { message: untwem(text), refmsgid: id }
    const roomid = await openChat(id)
    const isThere = sentSince && (await findEarlier(roomid, { content, afterId: 0, sentAt: sentSince }))
    return isThere || (await send(roomid, content, isWanted)) ? roomid : undefined
  }

  /** Whether an attempt to send a reply, whose answer was lost, has arrived after all. */
  const hasArrived = async (id: number, attempt: SendAttempt) =>
    !!(await findEarlier(await openChat(id), attempt))

  return { joinIfNeeded, findPoster, sendToPoster, hasArrived }
}
