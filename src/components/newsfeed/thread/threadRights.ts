import type { NewsItem } from '@/records/newsfeed'

interface Viewer {
  isAuthor: boolean
  mod: boolean
  supportOrAdmin: boolean
}

/** Which of the restricted entries of a thread's menu somebody is offered. */
export function threadRights(
  { type, hidden }: Pick<NewsItem, 'type' | 'hidden'>,
  { isAuthor, mod, supportOrAdmin }: Viewer,
) {
  return {
    // A poster's message is JSON, which an edit could break.
    edit: (isAuthor || mod) && type !== 'Noticeboard',
    delete: isAuthor || mod,
    refer: supportOrAdmin || (mod && type !== 'AboutMe'),
    unhide: supportOrAdmin && !!hidden,
  }
}
