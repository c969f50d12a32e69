/*
 * Works out what a profile shows of a member, from their posts, chats, ratings and memberships.
 * profileOf gathers it all afresh on each call, with thumbsOf and waitingFor doing the counts that
 * need their own search. The viewer is optional and changes only the distance, their own rating
 * and whether the exact home is included.
 */
import type { Location } from '../../src/records/location'
import type { PostType } from '../../src/records/post'
import type { UserInfo } from '../../src/records/user'
import { chatMessages, rooms } from './chats'
import { ratings } from './feedback'
import { groups, memberships, moderatedBy } from './groups'
import type { Person } from './people'
import { daysSince, posts, type Post } from './posts'

/**
 * In days, and also sent as `openage`. Day 89 still counts and day 90 doesn't.
 */
const RECENT = 90
const MILES_PER_DEGREE = 69

type Place = Pick<Location, 'lat' | 'lng'>

/**
 * Treats the earth as flat, with degrees of longitude shrunk by the cosine of the latitude, and
 * rounds up. From 52.5, -1.5 to 52.51, -1.48 is about 1.09 miles, which gives 2. The same point
 * gives 0 and a missing place null.
 */
export function milesBetween(here?: Place | null, there?: Place | null) {
  if (!here || !there) return null
  const east = (here.lng - there.lng) * Math.cos((here.lat * Math.PI) / 180)
  return Math.ceil(Math.hypot(here.lat - there.lat, east) * MILES_PER_DEGREE)
}

function thumbsOf({ id }: Person, viewer?: Person): UserInfo['ratings'] {
  const given = ratings.where(({ ratee }) => ratee === id)
  const count = (thumb: string) => given.filter(({ rating }) => rating === thumb).length
  // Without a viewer no rating matches, and `Mine` is null.
  const mine = given.find(({ rater }) => rater === viewer?.id)
  return { Up: count('Up'), Down: count('Down'), Mine: mine?.rating ?? null }
}

/** How many of the chats that somebody is in wait for their answer. */
function waitingFor({ id }: Person) {
  const mine = rooms.where(({ user1, user2 }) => user1 === id || user2 === id).map((room) => room.id)
  const waiting = chatMessages.where(
    ({ chatid, userid, replyexpected, replyreceived }) =>
      userid !== id && replyexpected && !replyreceived && mine.includes(chatid),
  )
  // The set counts chats, not messages: two unanswered messages in one chat are one.
  return new Set(waiting.map(({ chatid }) => chatid)).size
}

/** What a profile shows of somebody to whoever looks at it. */
export function profileOf(person: Person, viewer?: Person): UserInfo {
  const { id, aboutme, lastaccess, replytime, settings } = person
  const home = settings?.mylocation
  const replies = chatMessages.where(
    ({ userid, type, date }) => userid === id && type === 'Interested' && daysSince(date) < RECENT,
  )
  // A reply to a post that is gone counts in `replies` but under neither type, so the two may not
  // add up to the total.
  const repliesTo = (type: PostType) =>
    replies.filter(({ refmsgid }) => posts.get(refmsgid ?? undefined)?.type === type)
  const waiting = waitingFor(person)
  // The open counts are taken from these too, so they can be lower than the `activecounts` of the
  // feed, which have no age limit.
  const recent = posts.where(
    (post) => post.fromuser === id && !post.isdraft && !post.deleted && daysSince(post.date) < RECENT,
  )
  const posted = (type: PostType) => recent.filter((post) => post.type === type)
  const isOpen = ({ outcomes }: Post) => !outcomes.length
  // The first membership in the table stands for the member's group; it is shown when the home has
  // no area.
  const group = groups.get(memberships.find(({ userid }) => userid === id)?.groupid)
  const place = home?.area?.name
  const isModerator = viewer && moderatedBy(viewer).length > 0
  return {
    aboutme,
    lastaccess,
    replytime,
    openage: RECENT,
    ratings: thumbsOf(person, viewer),
    expectedreply: waiting,
    expectedreplies: waiting,
    milesaway: viewer && milesBetween(viewer.settings?.mylocation, home),
    publiclocation: { location: place, groupname: group?.namedisplay, display: place ?? group?.namedisplay },
    privateposition: isModerator && home ? { lat: home.lat, lng: home.lng, loc: home.name } : undefined,
    offers: posted('Offer').length,
    wanteds: posted('Wanted').length,
    openoffers: posted('Offer').filter(isOpen).length,
    openwanteds: posted('Wanted').filter(isOpen).length,
    replies: replies.length,
    repliesoffer: repliesTo('Offer').length,
    replieswanted: repliesTo('Wanted').length,
    collected: posts
      .all()
      .flatMap(({ by }) => by ?? [])
      .filter(({ userid }) => userid === id)
      .reduce((sum, { count }) => sum + count, 0),
  }
}
