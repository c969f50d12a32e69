import type { NewsItem } from '@/records/newsfeed'

export const MAX_MESSAGE_LENGTH = 2048

export const isShownThread = ({ id, threadhead, visible, unfollowed }: NewsItem) =>
  !!visible && !unfollowed && threadhead === id

export const isRemoved = ({ visible, deleted }: NewsItem) => !visible || !!deleted

/** The page of the thread that holds an item. */
export const threadPath = (id: number) => `/chitchat/${id}`
