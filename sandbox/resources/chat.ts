/*
 * Lists, opens and updates chats for the person who calls. listOf pairs each room with the
 * messages that this person sees, and the list, the unread count and the session's expected
 * replies build on these pairs. Closing, blocking and reading are kept in the room under the
 * member's own id, so one side's choice leaves the other side's list as it was. Posting to a chat
 * runs an action, sets a status or, with neither, marks messages as seen.
 */
import type { ChatType } from '../../src/records/chat'
import {
  isIn,
  mayRead,
  messagesByRoom,
  messagesFor,
  roomRecord,
  roomsOf,
  titleOf,
  unseenBy,
  waitsFor,
} from '../data/chatRecord'
import { openRoom, rooms, say, type Room, type StoredMessage } from '../data/chats'
import { groups, mustModerate } from '../data/groups'
import { people, type Person } from '../data/people'
import { daysSince } from '../data/posts'
import { deny, refuse, resource, type Call } from '../server/server'
import { sessionPart } from './session'

const LISTED_DAYS = 31

/**
 * A room with its messages as messagesFor gives them for one person, not all that are stored.
 */
interface Listed {
  room: Room
  messages: StoredMessage[]
}

/** The chats on somebody's list, with what they see of them. */
function listOf(person: Person, types: string[]): Listed[] {
  // The messages are grouped once for the whole list, which spares a pass over them for each room.
  const byRoom = messagesByRoom()
  // An empty list of types means every type. Rooms that this person closed or blocked are left
  // out; those closed by the other side stay.
  return roomsOf(person)
    .filter(({ chattype }) => !types.length || types.includes(chattype))
    .filter(({ closedby, blockedby }) => !closedby.includes(person.id) && !blockedby.includes(person.id))
    .map((room) => ({ room, messages: messagesFor(room, person, byRoom.get(room.id)) }))
}

/** Which chats a list holds: those with recent messages, or all that a search finds. */
function isListed(call: Call): (chat: Listed) => boolean {
  const search = call.optionalText('search')?.toLowerCase()
  if (search) {
    // A search looks at the title and the visible messages and sets no limit of age, so it also
    // finds old chats.
    return ({ room, messages }) =>
      [titleOf(room, call.me), ...messages.map(({ message }) => message)].some((text) =>
        text?.toLowerCase().includes(search),
      )
  }
  const age = call.optionalText('age')
  const days = age ? daysSince(age) : LISTED_DAYS
  // An unreadable date has to stop here: a comparison with NaN is false, so every chat with
  // messages would silently vanish from the list.
  if (Number.isNaN(days)) refuse('Unknown date')
  // A chat without messages stays listed, or one that was just opened could not be found. The last
  // message counts as the newest, and by default one of exactly 31 days still passes.
  return ({ messages }) => !messages.length || daysSince(messages.at(-1)!.date) <= days
}

/** With whom a chat is opened, once they are known to be there. */
function partnersOf(call: Call): Pick<Room, 'user1' | 'user2' | 'groupid'> {
  const { me } = call
  const userid = call.optionalNumber('userid')
  if (userid && !people.get(userid)) refuse('No such member')
  if (call.text('chattype') === 'User2User') {
    // A chat between members needs a second person, so one's own id is refused like a missing one.
    return userid && userid !== me.id ? { user1: me.id, user2: userid } : refuse('Missing userid')
  }
  const group = groups.get(call.number('groupid')) ?? refuse('No such group')
  // Members may write to a group's volunteers on their own behalf; naming somebody else takes a
  // moderator of that group. Member 8 asking for group 1 and a moderator naming member 8 there
  // both arrive at user1 8 and groupid 1.
  if (call.text('chattype') === 'Mod2Mod') mustModerate(me, group.id)
  else if (userid && userid !== me.id) mustModerate(me, group.id)
  return { user1: call.text('chattype') === 'Mod2Mod' ? undefined : (userid ?? me.id), groupid: group.id }
}

const TYPES: ChatType[] = ['User2User', 'User2Mod', 'Mod2Mod']

resource('/chat/rooms', {
  GET: (call) => ({
    chatrooms: listOf(call.me, call.list('chattypes'))
      .filter(isListed(call))
      .map(({ room, messages }) => roomRecord(room, call, messages, call.flag('summary')))
      .sort((a, b) => (b.lastdate ?? '').localeCompare(a.lastdate ?? '')),
  }),

  PUT: (call) => {
    // This runs before partnersOf, which would treat an unknown type like User2Mod. Using find
    // instead of a plain test also gives the result its narrow type.
    const chattype = TYPES.find((type) => type === call.text('chattype')) ?? refuse('Unknown chattype')
    return { id: openRoom({ chattype, ...partnersOf(call) }).id }
  },
})

type Action = (room: Room, call: Call) => void

/**
 * Keyed by the action's name in the request; a name that isn't here is refused by the POST.
 */
const actions: Record<string, Action> = {
  Nudge: (room, { me }) => void say(room, me.id, { type: 'Nudge' }),
  // Mails about the chat wait while somebody is still typing; the sandbox sends none.
  Typing: () => {},
  ReferToSupport: (room, { me, origin }) =>
    console.log(
      `Mail to support: ${me.displayname} asks for help with ${origin}/tendrix/support/refer/${room.id}`,
    ),
}

/**
 * The ids pushed here are what listOf checks to hide a room.
 */
const statuses: Record<string, Action> = {
  Closed: (room, { me }) => void room.closedby.push(me.id),
  Blocked: (room, { me }) => void room.blockedby.push(me.id),
}

function markSeen(room: Room, call: Call) {
  const { me } = call
  const seen = room.seen[me.id] ?? 0
  // Zero stands for a chat in which the person sees no message yet.
  const newest = messagesFor(room, me).at(-1)?.id ?? 0
  const back = call.flag('allowback')
  const upTo = call.optionalNumber('lastmsgseen') ?? (back ? 0 : newest)
  // The mark moves forward only, unless allowback is set. With 40 seen, a late request for 35
  // leaves 40; with allowback it becomes 35, and with allowback but no lastmsgseen it becomes 0,
  // so the whole chat is unread again.
  room.seen[me.id] = back ? upTo : Math.max(seen, upTo)
}

resource('/chatrooms', {
  GET: (call) => {
    const { me } = call
    if (call.flag('count')) {
      // The count skips isListed, so unread messages in chats older than the listed days are
      // included.
      const unseen = listOf(me, call.list('chattypes')).map(({ room, messages }) =>
        unseenBy(room, me, messages),
      )
      return { count: unseen.reduce((sum, count) => sum + count, 0) }
    }
    const room = rooms.get(call.number('id')) ?? refuse('No such chat')
    if (!mayRead(room, me)) deny()
    return { chatroom: roomRecord(room, call, messagesFor(room, me), false) }
  },

  POST: (call) => {
    const room = rooms.get(call.number('id')) ?? refuse('No such chat')
    // Reading asks mayRead, but acting on a chat takes somebody who is in it.
    if (!isIn(room, call.me)) deny()
    if (call.has('action')) (actions[call.text('action')] ?? refuse('Unknown action'))(room, call)
    else if (call.has('status')) (statuses[call.text('status')] ?? refuse('Unknown status'))(room, call)
    else markSeen(room, call)
  },
})

sessionPart('expectedreplies', ({ me }) => {
  // The empty list asks for chats of every type.
  const waiting = listOf(me, []).filter(({ messages }) => waitsFor(me, messages))
  return {
    expectedreplies: waiting.length,
    expectedchats: waiting.map(({ room }) => ({ id: room.id, name: titleOf(room, me) })),
  }
})
