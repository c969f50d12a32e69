/*
 * Keeps newsfeed items and notifications in two tables and turns a stored item into the record
 * that a member gets. Items are stored flat, a reply pointing at its parent through `replyto`;
 * newsRecord rebuilds the tree by calling itself for the replies that repliesTo finds. Whatever
 * depends on the viewer, such as `loved` or full picture addresses, is worked out on each call
 * from `me` and `origin`. authorsOf works on finished records, so whoever wrote only replies that
 * were left out isn't in its list.
 */
import type { NewsItem, Notification } from '../../src/records/newsfeed'
import type { User } from '../../src/records/user'
import { communityevents, happeningRecord, volunteerings } from './happenings'
import { isVolunteer } from './groups'
import { publicRecord } from './members'
import { now, Table } from './network'
import { absolute, people, type Person } from './people'
import { pictureOf } from './postRecord'
import { posts } from './posts'
import { profileOf } from './profiles'
import { stories, storyRecord } from '../resources/stories'
import type { Call } from '../server/server'

type AsSeen = Pick<
  NewsItem,
  | 'id'
  | 'type'
  | 'message'
  | 'html'
  | 'added'
  | 'replyto'
  | 'hiddenby'
  | 'deleted'
  | 'deletedby'
  | 'closed'
  | 'image'
  | 'preview'
>

export interface StoredNews extends AsSeen {
  userid: number
  threadhead: number
  /** Where it was written. Without one, it is for everybody. */
  groupid?: number
  lovedby: number[]
  unfollowedby: number[]
  /** The event, opportunity or story that it announces. */
  about?: number
}

export const news = new Table<StoredNews>()

export interface StoredNotification extends Pick<
  Notification,
  'id' | 'type' | 'seen' | 'timestamp' | 'url' | 'title' | 'text' | 'noticeboard'
> {
  userid: number
  fromuser?: number
  newsfeedid?: number
}

export const notifications = new Table<StoredNotification>()

/** Tells somebody what another member has done with an item of theirs. */
export function notify(userid: number, type: string, fromuser: number, newsfeedid: number) {
  if (userid === fromuser) return
  notifications.add({ userid, type, fromuser, newsfeedid, seen: false, timestamp: now() })
}

/** Hidden items are for volunteers and whoever wrote them. */
export const maySee = (item: StoredNews, person: Person) =>
  !item.hiddenby || item.userid === person.id || isVolunteer(person)

/** Somebody as the feed names them. */
export function authorRecord(person: Person, { origin, me }: Call): User {
  // A post is open while it has no outcome at all, whichever collection its entries are in and
  // however old it is.
  const open = posts.where(
    ({ fromuser, outcomes, deleted, isdraft }) =>
      fromuser === person.id && !outcomes.length && !deleted && !isdraft,
  )
  return {
    ...publicRecord(person, origin),
    info: profileOf(person, me),
    activecounts: {
      offers: open.filter(({ type }) => type === 'Offer').length,
      wanteds: open.filter(({ type }) => type === 'Wanted').length,
    },
  }
}

function subjectOf({ type, about }: StoredNews, call: Call): Partial<NewsItem> {
  // The id in `about` may exist in more than one of these tables, so the type decides which hit
  // counts. An item whose subject is gone gets no extra field.
  const [event, opportunity] = [communityevents.get(about), volunteerings.get(about)]
  const story = stories.get(about)
  if (type === 'CommunityEvent' && event) {
    return { communityevent: happeningRecord(event, '/communityevent', call) }
  }
  if (type === 'VolunteerOpportunity' && opportunity) {
    return { volunteering: happeningRecord(opportunity, '/volunteering', call) }
  }
  return type === 'Story' && story ? { story: storyRecord(story, call) } : {}
}

export const repliesTo = (id: number) => news.where(({ replyto }) => replyto === id)

/** An item with its replies, and theirs, as somebody may see them. */
export function newsRecord(item: StoredNews, call: Call): NewsItem {
  // Taking these out of `stored` keeps the lists of member ids out of the record; the viewer gets
  // a count and their own flags instead.
  const { userid, lovedby, unfollowedby, about, groupid, ...stored } = item
  const { me, origin } = call
  // Only replies are tested with maySee, so a caller must test the top item itself. A reply that
  // is left out takes the replies below it along.
  return {
    ...stored,
    ...subjectOf(item, call),
    userid,
    timestamp: item.added,
    replies: repliesTo(item.id)
      .filter((reply) => maySee(reply, me) && (!reply.deleted || isVolunteer(me)))
      .map((reply) => newsRecord(reply, call)),
    visible: !item.deleted,
    hidden: !!item.hiddenby,
    unfollowed: unfollowedby.includes(me.id),
    loved: lovedby.includes(me.id),
    loves: lovedby.length,
    image: item.image && pictureOf(item.image, origin),
    preview: item.preview && { ...item.preview, image: absolute(item.preview.image, origin) },
  }
}

/** Everybody who has written in some threads. */
export function authorsOf(items: NewsItem[]): number[] {
  // An item by 5 with replies by 7 and 5 gives 5, 7, 5, and the set makes that 5, 7. Writers
  // without an account are dropped.
  const ids = items.flatMap(({ userid, replies = [] }) => [userid!, ...authorsOf(replies)])
  return [...new Set(ids)].filter((id) => people.get(id))
}
