import type { Page } from '@playwright/test'
import type { SignIn } from '../helpers/app'
import { addOwnPosts } from './addOwnPosts'

export interface LongList {
  name: string
  address: string
  who: SignIn
  /** The page on which the app starts, before it goes to `address`. */
  from: string
  /** A CSS selector that matches once for each card that is drawn, and no placeholder. */
  card: string
  /** The list grows at its top, like a chat. */
  upwards?: boolean
  /** Adds records that the sample network lacks. */
  prepare?: (page: Page) => Promise<unknown>
  limits: {
    firstCardMs: number
    /** API requests before anybody scrolls. */
    requests: number
    /** Frames in a thousand that take more than 50 ms while scrolling. */
    slowFrames: number
    heap: { afterCards: number; megabytes: number }
  }
}

/** `lists.spec.ts` measures each of these on the slow phone. A new long list adds a row. */
export const LONG_LISTS: LongList[] = [
  {
    name: 'my posts',
    address: '/myposts',
    who: 'member',
    from: '/settings',
    card: 'main article',
    prepare: (page) => addOwnPosts(page, 600),
    limits: { firstCardMs: 1500, requests: 20, slowFrames: 10, heap: { afterCards: 500, megabytes: 150 } },
  },
  {
    name: 'pending posts',
    address: '/tendrix/messages/pending',
    who: 'moderator',
    from: '/tendrix',
    card: 'main article',
    limits: { firstCardMs: 1500, requests: 12, slowFrames: 10, heap: { afterCards: 500, megabytes: 150 } },
  },
  {
    name: 'browse',
    address: '/browse',
    who: 'member',
    from: '/settings',
    card: 'main article',
    limits: { firstCardMs: 2500, requests: 25, slowFrames: 10, heap: { afterCards: 500, megabytes: 150 } },
  },
  {
    name: 'newsfeed',
    address: '/chitchat',
    who: 'member',
    from: '/settings',
    card: 'main article',
    limits: { firstCardMs: 1500, requests: 6, slowFrames: 10, heap: { afterCards: 300, megabytes: 150 } },
  },
  {
    name: 'community events',
    address: '/communityevents',
    who: 'member',
    from: '/settings',
    card: 'main article',
    limits: { firstCardMs: 1500, requests: 3, slowFrames: 10, heap: { afterCards: 300, megabytes: 150 } },
  },
  {
    name: 'volunteer opportunities',
    address: '/volunteerings',
    who: 'member',
    from: '/settings',
    card: 'main article',
    limits: { firstCardMs: 1500, requests: 3, slowFrames: 10, heap: { afterCards: 300, megabytes: 150 } },
  },
  {
    name: 'chats',
    address: '/tendrix/chats',
    who: 'moderator',
    from: '/tendrix',
    card: '.chat-entry',
    limits: { firstCardMs: 1500, requests: 3, slowFrames: 10, heap: { afterCards: 500, megabytes: 150 } },
  },
  {
    name: 'approved members',
    address: '/tendrix/members/approved/1',
    who: 'moderator',
    from: '/tendrix',
    card: 'main article',
    limits: { firstCardMs: 1500, requests: 12, slowFrames: 10, heap: { afterCards: 1000, megabytes: 150 } },
  },
]
