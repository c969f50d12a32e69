import { useMe } from '@/composables/useMe'

/** The address of a chat, or without an id of the list, on the side of the app that is on show. */
export const chatPath = (id?: number) =>
  `${useMe().modMode.value ? '/tendrix' : ''}/chats${id ? `/${id}` : ''}`
