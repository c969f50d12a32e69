import { isRefusal } from '@/api/errors'
import type { Api } from '@/api'
import type { Place } from '@/api/MembershipsAPI'
import type { ChatMessage } from '@/records/chat'
import type { StandardReply } from '@/records/common'
import { wasSentSince } from '@/utils/wasSentSince'
import { useAuthStore } from './auth'
import { sendNew } from './sendNew'

/** Members' chats with the volunteers, in which mails whose answer was lost are looked for. */
const searched: Record<string, ChatMessage[]> = {}

/**
 * Sends a volunteer's mail to a member once. `send` is the store's whole change; the mail lands in the member's chat
 * with the volunteers of the community.
 */
export async function sendMail(
  { chat }: Api,
  { userid, groupid }: Place,
  mail: StandardReply,
  send: () => Promise<unknown>,
) {
  const place = `${userid}/${groupid}`
  const text = mail.body || mail.subject || ''
  const me = useAuthStore().user?.id
  const began = Date.now()
  const isSent = (one: ChatMessage) =>
    one.type === 'ModMail' && one.userid === me && one.message?.includes(text) && wasSentSince(one, began)

  let refused = false
  const request = () =>
    send().catch((error) => {
      refused = isRefusal(error)
      throw error
    })
  async function readChat() {
    // Reading a chat opens it, which a refused mail is no reason for.
    if (refused) return
    const chatid = await chat.openChat({ userid, groupid, chattype: 'User2Mod' })
    searched[place] = (await chat.fetch(chatid, {})).chatmessages
  }

  await sendNew<unknown>({ place, ...mail }, request, {
    reread: readChat,
    isComplete: true,
    find: () => searched[place]?.find(isSent),
    kind: `mail to ${place}`,
  })
}
