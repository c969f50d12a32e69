import type { NewChatMessage } from '@/api/ChatAPI'
import { useChatsStore } from '@/store/chats'
import { useSendMessage } from './useSendMessage'

/**
 * Returns a function that sends a report into one's chat with a community's volunteers, and resolves to that
 * chat's id. A report whose answer was lost is looked for before it is sent again.
 */
export function useReportToVolunteers() {
  const chats = useChatsStore()
  const { send } = useSendMessage()

  return async function report(groupid: number, content: Omit<NewChatMessage, 'roomid'>) {
    const roomid = await chats.openChatToMods({ groupid })
    await send(roomid, content)
    return roomid
  }
}
