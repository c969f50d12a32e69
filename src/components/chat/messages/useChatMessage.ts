import { createInjectionState } from '@vueuse/core'
import { computed, toRefs } from 'vue'
import { useMe } from '@/composables/useMe'
import type { ChatMessage, ChatRoom } from '@/records/chat'
import type { User } from '@/records/user'
import { idOf } from '@/utils/parties'
import { displayText } from './text'

export interface ChatMessageProps {
  chat: ChatRoom
  chatmessage: ChatMessage
  /** Those who have written in the chat. */
  chatusers: User[]
  /** Whom the viewer talks to. */
  otheruser?: User
  /** It is the last message on show. */
  last?: boolean
  /** The user from whose side a moderator reads the chat. Nothing can be done in that user's name. */
  pov?: number
  highlightEmails?: boolean
  /** The id of the message before it, or null at the start of the chat. Without it there is no "Mark unread". */
  prevmessage?: number | null
}

const NEW_FOR_SECONDS = 60

const [provideChatMessage, injectChatMessage] = createInjectionState((props: ChatMessageProps) => {
  const { myid, modMode } = useMe()

  const viewerId = computed(() => {
    const { pov, chat } = props
    return pov && [idOf(chat.user1), idOf(chat.user2)].includes(pov) ? pov : myid.value
  })
  const sentByViewer = computed(() => props.chatmessage.userid === viewerId.value)
  const isOwnView = computed(() => viewerId.value === myid.value)
  const sender = computed(() => props.chatusers.find(({ id }) => id === props.chatmessage.userid))

  return {
    ...toRefs(props),
    sentByViewer,
    isOwnView,

    /** In the console, what any volunteer has written to a member is on the viewer's side. */
    messageIsFromCurrentUser: computed(() => {
      const member = props.chat.chattype === 'User2Mod' && idOf(props.chat.user1)
      const readsAsVolunteer = modMode.value && !!member && member !== viewerId.value
      return sentByViewer.value || (readsAsVolunteer && props.chatmessage.userid !== member)
    }),

    emessage: computed(() => displayText(props.chatmessage.message)),
    messageIsNew: computed(() => {
      const { id, secondsago } = props.chatmessage
      return (
        (secondsago ?? Infinity) < NEW_FOR_SECONDS || (isOwnView.value && id > (props.chat.lastmsgseen ?? 0))
      )
    }),
    sender,
    senderName: computed(() => {
      if (sentByViewer.value) return 'You'
      const { otheruser, chatmessage } = props
      const { userid } = chatmessage
      return sender.value?.displayname ?? (userid === otheruser?.id ? otheruser?.displayname : `#${userid}`)
    }),
    otherName: computed(() => props.otheruser?.displayname ?? 'Someone'),
    refmsg: computed(() => props.chatmessage.refmsg ?? undefined),
  }
})

export { provideChatMessage }

/** The message that a part of `ChatMessage` shows, as its viewer sees it. */
export const useChatMessage = () => injectChatMessage()!
