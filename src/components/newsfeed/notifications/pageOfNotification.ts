import type { Notification } from '@/records/newsfeed'
import { threadPath } from '../newsItems'

const PAGES: Record<string, string> = { GiftAid: '/giftaid', OpenPosts: '/myposts' }
const ALWAYS_TO_THREAD = ['LovedPost', 'LovedComment', 'CommentOnYourPost']

/** The page of the app to which a notification leads. For most types, a web address takes the place of the thread. */
export function pageOfNotification({ type, url, newsfeed }: Pick<Notification, 'type' | 'url' | 'newsfeed'>) {
  if (newsfeed && (!url || ALWAYS_TO_THREAD.includes(type))) return threadPath(newsfeed.id)
  return PAGES[type]
}
