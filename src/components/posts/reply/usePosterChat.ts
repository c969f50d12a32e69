import { useMe } from '@/composables/useMe'
import type { Message } from '@/records/message'
import { useChatsStore } from '@/store/chats'
import { useMembershipsStore } from '@/store/memberships'

/** For one's chat with a poster. To open it, one must be in a community of the post. */
export function usePosterChat() {
  const memberships = useMembershipsStore()
  const chats = useChatsStore()
  const { myid, myGroup, fetchMe } = useMe()

  async function joinIfNeeded({ groups }: Message) {
    const last = groups?.at(-1)
    if (!last) return
    await fetchMe(['groups'])
    if (groups?.some(({ groupid }) => myGroup(groupid))) return
    await memberships.joinGroup({ userid: myid.value!, groupid: last.groupid })
  }

  async function openChat(post: Message, userid: number) {
    await joinIfNeeded(post)
    return chats.openChatToUser({ userid })
  }

  return { joinIfNeeded, openChat }
}
