/*
 * Turns stored chats and messages into the records that a particular viewer receives. The first
 * functions settle which chats somebody is in or may read and which messages they see; such lists
 * then feed the counts and room records. messageRecord adds what depends on the call, such as the
 * post that is referred to, and reviewItem joins both records for a held message. Nothing here
 * writes to the tables, so a result holds only for the viewer and the moment that it was made for.
 */
import type { ChatMessage, ChatRoom, ReviewItem } from '../../src/records/chat'
import type { User } from '../../src/records/user'
import { addresses } from './addresses'
import { chatMessages, recipientOf, reviewGroupOf, rooms, type Room, type StoredMessage } from './chats'
import { groups, isActive, isSupport, memberships, membershipOf, moderatedBy, moderates } from './groups'
import { moderatedRecord, publicRecord } from './members'
import { absolute, people, type Person } from './people'
import { postRecord } from './postRecord'
import { posts } from './posts'
import type { Call } from '../server/server'

const SNIPPET = 60

/** The chats that somebody is in: their own, and those of the groups that they look after. */
export function roomsOf(person: Person): Room[] {
  const groupids = moderatedBy(person)
  return rooms.where(
    ({ user1, user2, groupid }) =>
      user1 === person.id || user2 === person.id || (groupid && groupids.includes(groupid)),
  )
}

/**
 * Moderators of a chat's group count as being in it, though they are neither user1 nor user2.
 */
export const isIn = ({ user1, user2, groupid }: Room, person: Person) =>
  user1 === person.id || user2 === person.id || (!!groupid && moderatedBy(person).includes(groupid))

/** Whether somebody moderates one of a chat's members, and so may read it and add a note. */
export const mayIntervene = (room: Room, person: Person) =>
  isSupport(person) ||
  memberships
    .where(({ userid }) => userid === room.user1 || userid === room.user2)
    .some(({ groupid }) => moderates(person, groupid))

export const mayRead = (room: Room, person: Person) => isIn(room, person) || mayIntervene(room, person)

/** What somebody sees of a chat. Until a held message is approved, the other one doesn't know of it. */
export function messagesFor(room: Room, person: Person, all = chatMessages.all()): StoredMessage[] {
  // Volunteers and moderators who look in are no party, so held and rejected messages stay visible
  // to them. If 5 writes to 9 and the message is held, 5 and a moderator see it and 9 doesn't.
  const isParty = room.user1 === person.id || room.user2 === person.id
  return all.filter(
    ({ chatid, userid, reviewrequired, reviewrejected }) =>
      chatid === room.id && (!isParty || userid === person.id || !(reviewrequired || reviewrejected)),
  )
}

/** All chats with their messages, for lists that would otherwise search all messages for each chat. */
export function messagesByRoom(): Map<number, StoredMessage[]> {
  // Each chat starts with an empty list, so one without messages is found too. Nobody's view is
  // applied yet: messagesFor can take such a list as its last argument and filter it.
  const byRoom = new Map<number, StoredMessage[]>(rooms.all().map(({ id }) => [id, []]))
  for (const message of chatMessages.all()) byRoom.get(message.chatid)?.push(message)
  return byRoom
}

/**
 * Compares ids, so one number per person marks what is read: with 7 seen, message 8 is new and 6
 * is not. Without an entry, everything from others is new.
 */
const isNew = (room: Room, person: Person) => (message: StoredMessage) =>
  message.userid !== person.id && message.id > (room.seen[person.id] ?? 0)

export const unseenBy = (room: Room, person: Person, messages: StoredMessage[]) =>
  messages.filter(isNew(room, person)).length

export const waitsFor = (person: Person, messages: StoredMessage[]) =>
  messages.some(
    ({ userid, replyexpected, replyreceived }) => userid !== person.id && replyexpected && !replyreceived,
  )

const nameOf = (id?: number) => people.get(id)?.displayname ?? 'Deleted User'

/**
 * The title depends on the viewer: in a chat of member 5 with a group, 5 reads the group's name
 * with Volunteers, and a volunteer reads 5's name on the group's.
 */
export function titleOf({ chattype, user1, user2, groupid }: Room, person: Person): string {
  const group = groups.get(groupid)?.namedisplay
  if (chattype === 'Mod2Mod') return `${group} Mods`
  if (chattype === 'User2Mod')
    return user1 === person.id ? `${group} Volunteers` : `${nameOf(user1)} on ${group}`
  if (user1 !== person.id && user2 !== person.id) return `${nameOf(user1)} and ${nameOf(user2)}`
  return nameOf(user1 === person.id ? user2 : user1)
}

/**
 * The messages must be those that this viewer may see, oldest first: the last one supplies snippet
 * and date, and all of them count towards unseen and replyexpected. A summary keeps user1 and
 * user2 as ids.
 */
export function roomRecord(room: Room, call: Call, messages: StoredMessage[], summary: boolean): ChatRoom {
  const { me, origin } = call
  const { id, chattype, user1, user2, groupid } = room
  const group = groups.get(groupid)
  const last = messages.at(-1)
  const other = people.get(user1 === me.id ? user2 : user1)
  const userOf = (userid?: number): User | number | undefined => {
    const person = people.get(userid)
    return summary || !person ? userid : publicRecord(person, origin)
  }
  // A member who writes to a group sees its picture, while its volunteers see the member's.
  const icon = chattype === 'Mod2Mod' || (group && user1 === me.id) ? group?.profile : other?.profile?.url
  const member = people.get(user1)
  return {
    id,
    chattype,
    name: titleOf(room, me),
    user1: userOf(user1),
    user2: userOf(user2),
    icon: absolute(icon ?? undefined, origin),
    // Pictures and notes have no text, so the server supplies one.
    snippet: last && (last.message?.slice(0, SNIPPET) ?? (last.type === 'Image' ? 'null' : 'false')),
    unseen: unseenBy(room, me, messages),
    lastdate: last?.date,
    lastmsgseen: room.seen[me.id] ?? null,
    replyexpected: waitsFor(me, messages) && isIn(room, me),
    refmsgids: [...new Set(messages.flatMap(({ refmsgid }) => refmsgid ?? []))],
    ...(summary && { supporter: !!other?.supporter }),
    ...(chattype === 'User2Mod' && !summary && member && { user: publicRecord(member, origin) }),
    ...(group && {
      group: {
        id: group.id,
        namedisplay: group.namedisplay,
        profile: absolute(group.profile ?? undefined, origin),
      },
    }),
  }
}

/** The post that a message is about, with its poster's record as far as everybody may see it. */
function refmsgOf({ refmsgid }: StoredMessage, call: Call) {
  const post = posts.get(refmsgid ?? undefined)
  if (!post || post.deleted) return undefined
  const poster = people.get(post.fromuser)
  return { ...postRecord(post, call, true), fromuser: poster ? publicRecord(poster, call.origin) : null }
}

/** Whether everybody else has read a message; one volunteer counts for the whole group. */
function isSeenByAll({ user1, user2, groupid, seen }: Room, { id, userid }: StoredMessage) {
  const hasSeen = (reader: number | undefined) => !!reader && (seen[reader] ?? 0) >= id
  if (!groupid) return hasSeen(userid === user1 ? user2 : user1)
  // For a volunteer's message only the member's reading counts; for the member's own, or among
  // volunteers, any other reader will do.
  if (user1 && userid !== user1) return hasSeen(user1)
  return Object.keys(seen).some((reader) => Number(reader) !== userid && hasSeen(Number(reader)))
}

export function messageRecord(message: StoredMessage, call: Call, next?: StoredMessage): ChatMessage {
  // Takes the review fields named here out of what chat members get; reviewItem puts the reason
  // and the holder back. The address stays as it was sent, but loses its id once the saved one is
  // gone.
  const { image, address, reviewreason, heldby, heldat, ...record } = message
  const path = absolute(image, call.origin)
  return {
    ...record,
    secondsago: Math.round((Date.now() - Date.parse(message.date)) / 1000),
    image: path ? { id: message.id, path } : undefined,
    address: address && { ...address, id: addresses.get(address.id)?.id },
    refmsg: refmsgOf(message, call),
    seenbyall: isSeenByAll(rooms.get(message.chatid)!, message),
    sameasnext: next?.userid === message.userid,
  }
}

/** A held message, with what the volunteer who looks at it must know. */
export function reviewItem(message: StoredMessage, call: Call): ReviewItem | undefined {
  const { me } = call
  const room = rooms.get(message.chatid)!
  const group = groups.get(reviewGroupOf(message))
  const [sender, recipient] = [people.get(message.userid), people.get(recipientOf(message))]
  // Without a group that has volunteers there is nobody to look at the message, so callers must
  // expect undefined.
  if (!group || !sender || !recipient) return undefined

  const mine = memberships.where((one) => one.userid === me.id && one.role !== 'Member' && isActive(one))
  // The first of the viewer's own groups that the sender belongs to: if the viewer looks after 1
  // and 2 and the sender is only in 2, groupfrom is 2.
  const from = groups.get(mine.find(({ groupid }) => membershipOf(sender.id, groupid))?.groupid)
  const holder = people.get(message.heldby ?? undefined)
  return {
    ...messageRecord(message, call),
    chatroom: roomRecord(room, call, messagesFor(room, me), false),
    fromuser: moderatedRecord(sender, call),
    touser: moderatedRecord(recipient, call),
    group: { id: group.id, namedisplay: group.namedisplay },
    groupfrom: from ? { id: from.id, namedisplay: from.namedisplay } : null,
    reviewreason: message.reviewreason,
    held: holder && {
      id: holder.id,
      name: holder.displayname,
      email: holder.email,
      timestamp: message.heldat ?? message.date,
    },
  }
}
