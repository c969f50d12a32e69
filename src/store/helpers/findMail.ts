import type { Api } from '@/api'
import type { MembershipKey } from '@/api/MembershipsAPI'
import type { StandardReply } from '@/records/common'
import { wasSentSince } from '@/utils/wasSentSince'
import { useAuthStore } from '../auth'

/** Returns a function that finds a volunteer's mail, if it is sent from now on, in the member's chat with the volunteers. */
export function findMail(
  { chat }: Api,
  { userid, groupid }: MembershipKey,
  { body, subject }: StandardReply,
) {
  const me = useAuthStore().user?.id
  const began = Date.now()
  return async () => {
    const chatid = await chat.openChat({ userid, groupid, chattype: 'User2Mod' })
    const { chatmessages } = await chat.fetch(chatid, {})
    return chatmessages.find(
      (found) =>
        found.type === 'ModMail' &&
        found.userid === me &&
        found.message?.includes(body || subject || '') &&
        wasSentSince(found, began),
    )
  }
}
