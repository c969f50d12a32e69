import type { MessageChanges } from '@/api/MessageAPI'
import type { Location } from '@/records/location'
import type { Message, PostType } from '@/records/message'

/** What a moderator changes of a post, apart from the post itself until it is saved. */
export interface PostDraft {
  type: PostType
  subject: string
  /** Posts that were written in the app have their item and place apart from the subject. */
  item?: string
  location?: Location
  textbody: string
}

export const draftOf = ({ type, subject, item, location, textbody }: Message): PostDraft => ({
  type,
  subject,
  textbody: textbody ?? '',
  ...(item && location && { item: item.name, location }),
})

export function changesOf({ type, subject, item, location, textbody }: PostDraft): MessageChanges {
  const what = location ? { item, location: location.name } : { subject }
  return { msgtype: type, ...what, textbody: textbody.trim() }
}
