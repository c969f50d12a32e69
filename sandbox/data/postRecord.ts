/*
 * Builds the record of a post for whoever asks for it. postRecord makes the part that is the same
 * for everybody and then spreads in further parts: ownPart for the poster, readersPart for another
 * member, moderatorsPart for those who moderate it. Replies aren't stored with the post but found
 * among the chat messages that refer to it, so the counts and dates follow the chats. The visitor
 * may be absent, and then none of the further parts is added.
 */
import type { ModeratedUser } from '../../src/records/member'
import type { Attachment, Message, Reply } from '../../src/records/message'
import { chatMessages, rooms, type StoredMessage } from './chats'
import { groups, membershipOf, moderates } from './groups'
import { moderatedRecord, publicRecord } from './members'
import { MS_PER_DAY } from './network'
import { absolute, people, type Person } from './people'
import { locations } from './places'
import { daysSince, posts, type Entry, type Post } from './posts'
import { milesBetween, profileOf } from './profiles'
import type { Call } from '../server/server'

const isMine = (post: Post, visitor?: Person) => !!visitor && post.fromuser === visitor.id

/**
 * Moderating one of the communities that the post is on is enough.
 */
export const moderatesPost = ({ entries }: Post, visitor?: Person) =>
  !!visitor && entries.some(({ groupid }) => moderates(visitor, groupid))

/** The communities on which somebody may see a post. */
export function entriesFor(post: Post, visitor?: Person): Entry[] {
  // Posters see all entries of their own post, those that wait for approval included.
  if (isMine(post, visitor)) return post.entries
  return post.entries.filter(
    ({ groupid, collection }) => collection === 'Approved' || (visitor && moderates(visitor, groupid)),
  )
}

/**
 * Accepts null because `heldby` may be null, and gives undefined when there is no such member.
 */
const nameOf = (id?: number | null) => people.get(id ?? undefined)?.displayname

/**
 * Names the three fields one by one, so anything else stored with an attachment isn't passed on.
 */
export const pictureOf = ({ id, path, paththumb }: Attachment, origin: string): Attachment => ({
  id,
  path: absolute(path, origin)!,
  paththumb: absolute(paththumb, origin)!,
})

/** The chat messages in which members said that they would like to have it, or have one. */
const repliesTo = ({ id, fromuser }: Post) =>
  chatMessages.where(
    ({ type, refmsgid, userid }) => type === 'Interested' && refmsgid === id && userid !== fromuser,
  )

/**
 * Relies on the table giving messages in the order they were written. The room must have a
 * message; callers take its id from one, so there is at least that.
 */
const latestIn = (room: number) => chatMessages.where(({ chatid }) => chatid === room).at(-1)!

function replyRecord({ id, chatid, userid }: StoredMessage, { visitor, origin }: Call): Reply {
  const person = people.get(userid)
  // The last message may come from either side of the chat, hence `lastuserid` beside the `userid`
  // of whoever replied.
  const { date, message, userid: lastuserid } = latestIn(chatid)
  return {
    id,
    chatid,
    userid,
    lastuserid,
    lastdate: date,
    snippet: message?.slice(0, 60),
    user: person && { ...publicRecord(person, origin), info: profileOf(person, visitor) },
  }
}

/** What the poster alone sees: who replied, who was promised what, and when it may go out again. */
function ownPart(post: Post, call: Call): Partial<Message> {
  // The first entry alone sets the waiting time, even if the post is on several communities.
  const [entry] = post.entries
  const pause =
    groups.get(entry?.groupid)?.settings?.reposts?.[post.type === 'Wanted' ? 'wanted' : 'offer'] ?? 3
  // Arrival plus the pause in days: an entry of 1 May, 10:00 with the default of 3 may be posted
  // again after 4 May, 10:00. A pause of 0 set by the group is kept, as `??` replaces only null
  // and undefined. Without an entry there is no date and `canrepost` is false.
  const canrepostat = entry && new Date(Date.parse(entry.arrival) + pause * MS_PER_DAY).toISOString()
  return {
    mine: true,
    canedit: true,
    canrepost: !!canrepostat && Date.parse(canrepostat) < Date.now(),
    canrepostat,
    promises: post.promises.map((userid) => ({ userid })),
    replies: repliesTo(post).map((reply) => replyRecord(reply, call)),
    by: post.by,
  }
}

/** What moderators need to decide about a post. */
function moderatorsPart(post: Post, poster?: ModeratedUser): Partial<Message> {
  const { heldby, fromip, fromcountry, source, sourceheader, spamreason, edits, worry } = post
  // Other posts by the same member with exactly the same subject; they are sent as `duplicates`.
  // Without a poster or a history the result is undefined, not an empty list.
  const earlier = poster?.messagehistory?.filter(
    ({ id, subject }) => id !== post.id && subject === post.subject,
  )
  return {
    fromip,
    fromcountry,
    source,
    sourceheader,
    spamreason,
    edits,
    worry,
    heldby: heldby ? { id: heldby, displayname: nameOf(heldby)! } : null,
    fromaddr: poster?.email,
    microvolunteering: post.microvolunteering,
    related: post.related.flatMap((id) => {
      // A related post that no longer exists is skipped, as flatMap turns the empty list into
      // nothing.
      const other = posts.get(id)
      return other ? { id, subject: other.subject, arrival: other.date } : []
    }),
    postings: post.entries.map(({ groupid, arrival }) => ({
      namedisplay: groups.get(groupid)!.namedisplay,
      date: arrival,
    })),
    duplicates: earlier?.map(({ subject, arrival }) => ({ subject, date: arrival })),
  }
}

/** What a member sees of how they stand to somebody else's post. */
function readersPart(post: Post, reader: Person): Partial<Message> {
  // The two may be in the room in either order. The reader must not be the poster: with both ids
  // equal, the test would match any chat of that member. postRecord calls this for other people's
  // posts only.
  const both = [reader.id, post.fromuser]
  const room = rooms.find(
    ({ chattype, user1, user2 }) =>
      chattype === 'User2User' && both.every((id) => id === user1 || id === user2),
  )
  // milesBetween gives null when a place is unknown, which becomes undefined here so that the
  // field is left out of JSON.
  return {
    interacted: room?.id,
    milesaway: milesBetween(reader.settings?.mylocation, locations.get(post.locationid)) ?? undefined,
  }
}

/** A post as somebody may see it. Summaries name the poster by id alone. */
export function postRecord(post: Post, call: Call, summary: boolean): Message {
  const { visitor, origin } = call
  const { id, type, subject, textbody, item, lat, lng, outcomes, promises, deleted, isdraft } = post
  const { availableinitially, availablenow, date } = post
  const place = locations.get(post.locationid)
  const moderated = moderatesPost(post, visitor)
  const replies = repliesTo(post)
  // A summary skips the lookup, so `fromuser` is then a number. In a full record it is an object,
  // or null if the poster has no account.
  const person = summary ? undefined : people.get(post.fromuser)
  const poster =
    person &&
    (moderated
      ? moderatedRecord(person, call)
      : { ...publicRecord(person, origin), info: profileOf(person, visitor) })

  // The order matters, since a later part would override a field of the same name. A moderator's
  // own post gets both ownPart and moderatorsPart. Summaries keep ownPart but leave out the other
  // two.
  return {
    id,
    type,
    subject,
    textbody,
    item,
    lat,
    lng,
    outcomes,
    deleted,
    isdraft,
    date,
    availableinitially,
    availablenow,
    snippet: textbody?.slice(0, 80),
    location: place && { id: place.id, name: place.name, lat: place.lat, lng: place.lng },
    groups: entriesFor(post, visitor).map(({ groupid, collection, arrival, approvedby }) => ({
      id: groupid,
      groupid,
      collection,
      arrival,
      namedisplay: groups.get(groupid)!.namedisplay,
      approvedby: moderated && approvedby ? { id: approvedby, displayname: nameOf(approvedby)! } : undefined,
    })),
    fromuser: summary ? post.fromuser : (poster ?? null),
    attachments: post.attachments.map((attachment) => pictureOf(attachment, origin)),
    successful: outcomes.some(({ outcome }) => outcome !== 'Withdrawn'),
    promised: promises.length > 0,
    promisedtome: !!visitor && promises.includes(visitor.id),
    promisecount: promises.length,
    replycount: replies.length,
    url: `${origin}/message/${id}`,
    arrival: post.entries[0]?.arrival ?? date,
    lastdate: replies.length ? latestIn(replies.at(-1)!.chatid).date : date,
    daysago: daysSince(date),
    myrole:
      (visitor && post.entries[0] && membershipOf(visitor.id, post.entries[0].groupid)?.role) ?? 'Non-member',
    ...(isMine(post, visitor) && ownPart(post, call)),
    ...(visitor && !isMine(post, visitor) && !summary && readersPart(post, visitor)),
    ...(moderated && !summary && moderatorsPart(post, poster)),
  }
}
