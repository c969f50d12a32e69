import { shallowRef } from 'vue'
import type { NewChatMessage } from '@/api/ChatAPI'
import { useChatsStore } from '@/store/chats'
import { useSendMessage } from './footer/useSendMessage'

/**
 * Returns a function that sends a report into one's chat with a community's volunteers, and resolves to that
 * chat's id. A report whose answer was lost is looked for before it is sent again.
 */
export function useReportToVolunteers() {
  const chats = useChatsStore()
  let roomid: number
  const { send } = useSendMessage(() => roomid, shallowRef())

  return async function report(groupid: number, content: Omit<NewChatMessage, 'roomid'>) {
    roomid = await chats.openChatToMods({ groupid })
    await send(content)
    return roomid
  }
}
