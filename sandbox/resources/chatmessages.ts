/*
 * Sends and pages through the messages of a chat, and lets moderators judge those that were kept
 * back. A sent message gets its type from the fields of the request, then a reason to keep it back
 * if there is one, and is stored by say. Kept-back messages wait in a queue for the moderators of
 * the group that reviewGroupOf names. A verdict changes the stored message in place, after review
 * has checked the caller's rights and that nobody else holds it.
 */
import { EMAIL_REGEX } from '../../src/utils/constants'
import { addresses, addressRecord } from '../data/addresses'
import { isIn, mayIntervene, mayRead, messageRecord, messagesFor, reviewItem } from '../data/chatRecord'
import {
  chatMessages,
  reasonToReview,
  recipientOf,
  reviewGroupOf,
  rooms,
  say,
  trusted,
  type StoredMessage,
} from '../data/chats'
import { moderatedListOf, mustModerate } from '../data/groups'
import { banOf, publicRecord } from '../data/members'
import { now } from '../data/network'
import { people } from '../data/people'
import { posts } from '../data/posts'
import { deny, idKey, refuse, resource, type Call } from '../server/server'
import { spammers } from '../data/spammers'

const BANNED = 4

/** Pages continue from a message id and not from an offset, because messages keep arriving. */
const byDate = ({ date, id }: StoredMessage) => `${date} ${idKey(id)}`

const usersOf = (messages: { userid: number }[], { origin }: Call) =>
  Object.fromEntries(
    [...new Set(messages.map(({ userid }) => userid))].flatMap((id) => {
      // A userid without a person adds no entry, so the chat's messages can still be shown after
      // somebody has gone.
      const person = people.get(id)
      return person ? [[id, publicRecord(person, origin)]] : []
    }),
  )

resource('/chat/rooms/:id/messages', {
  GET: (call) => {
    const room = rooms.get(Number(call.params.id)) ?? refuse('No such chat')
    if (!mayRead(room, call.me)) deny()
    const shown = messagesFor(room, call.me)
    // Each message is paired with its successor before the order is turned and the list cut. The
    // last one of a page thus still knows a successor that falls on another page; the newest has
    // none.
    const next = new Map(shown.map((message, n) => [message, shown[n + 1]]))
    // toReversed makes a copy with the newest first and leaves shown in its own order.
    const { entries, context } = call.pageAfter(shown.toReversed(), byDate)
    return {
      chatmessages: entries.map((message) => messageRecord(message, call, next.get(message))),
      users: usersOf([{ userid: room.user1! }, { userid: room.user2! }, ...entries], call),
      context,
    }
  },
})

/** What was sent, as a message of the type that suits it. */
function composed(call: Call): Partial<StoredMessage> & Pick<StoredMessage, 'type'> {
  const message = call.optionalText('message')
  // The order of these tests decides when several fields are sent: a picture wins over an address,
  // and both drop the text.
  if (call.has('imageid')) return { type: 'Image', image: `/pictures/upload/${call.number('imageid')}` }
  if (call.has('addressid')) {
    const address = addresses.get(call.number('addressid'))
    // A missing address fails this test as well, as undefined is not the caller's id. The message
    // keeps the address record and not its id, so showing it needs no lookup among the addresses.
    if (address?.userid !== call.me.id) refuse('No such address')
    return { type: 'Address', address: addressRecord(address) }
  }
  if (call.has('reportreason')) {
    const refchatid = rooms.get(call.number('refchatid'))?.id ?? refuse('No such chat')
    // Without a text of their own, the reporter's chosen reason becomes the message.
    return { type: 'ReportedUser', message: message || call.text('reportreason'), refchatid }
  }
  if (call.has('refmsgid')) {
    const refmsgid = posts.get(call.number('refmsgid'))?.id ?? refuse('No such post')
    return { type: 'Interested', message: call.text('message'), refmsgid }
  }
  return { type: call.flag('modnote') ? 'ModMail' : 'Default', message: call.text('message') }
}

function send(call: Call) {
  const { me } = call
  const room = rooms.get(call.number('roomid')) ?? refuse('No such chat')
  // A modnote comes from a volunteer who steps in and need not be one of the chat's members, so it
  // has its own check.
  const mayWrite = call.flag('modnote') ? mayIntervene(room, me) : isIn(room, me)
  if (!mayWrite) deny()
  const isSpammer = spammers.find(({ userid, collection }) => userid === me.id && collection === 'Spammer')
  // A ban belongs to a group and has no effect in a chat between two members, while a listed
  // spammer is refused everywhere.
  if (isSpammer || (room.groupid && banOf(me.id, room.groupid))) refuse('You cannot send messages.', BANNED)
  const message = composed(call)
  // Pictures and addresses have no text, so an empty one is judged. The message is stored even if
  // there is a reason; it then waits with reviewrequired set.
  const reviewreason = reasonToReview(room, me.id, message.message ?? '')
  return { id: say(room, me.id, { ...message, reviewreason, reviewrequired: !!reviewreason }).id }
}

/**
 * Moves the recipient's mark back to just before this message. For message 50, a mark of 60
 * becomes 49, and a mark of 30 stays because the message is unread already.
 */
function approve(message: StoredMessage) {
  const { seen } = rooms.get(message.chatid)!
  const recipient = recipientOf(message)!
  message.reviewrequired = false
  // It is new to the recipient, though they may have read and written since.
  seen[recipient] = Math.min(seen[recipient] ?? 0, message.id - 1)
}

/**
 * Approve, ApproveAllFuture and Reject end the wait by clearing reviewrequired. After Hold,
 * Release and Redact the message stays in the queue for a later verdict. None of them checks
 * rights, so they must be reached through review.
 */
const verdicts: Record<string, (message: StoredMessage, call: Call) => void> = {
  Approve: approve,
  ApproveAllFuture: (message) => {
    approve(message)
    trusted.add({ userid: message.userid })
  },
  Reject: (message) => Object.assign(message, { reviewrequired: false, reviewrejected: true }),
  Hold: (message, { me }) => Object.assign(message, { heldby: me.id, heldat: now() }),
  Release: (message) => Object.assign(message, { heldby: null }),
  Redact: (message) => {
    // One replacement may take out just the first address, so it repeats until none is found. It
    // ends because the inserted words contain no address.
    while (message.message && EMAIL_REGEX.test(message.message)) {
      message.message = message.message.replace(EMAIL_REGEX, '(email removed)')
    }
  },
}

function review(call: Call) {
  const { me } = call
  const judge = verdicts[call.text('action')] ?? refuse('Unknown action')
  const message = chatMessages.get(call.number('id')) ?? refuse('No such message')
  // The rights come from the message's own group, and a message without one is checked as group 0
  // instead of passing unchecked.
  mustModerate(me, reviewGroupOf(message) ?? 0)
  // A moderator with an outdated list is stopped here and can't overturn a verdict that has been
  // given.
  if (!message.reviewrequired) refuse('This message has been dealt with already.')
  // A hold blocks every action of the others, Release included, so only the holder can lift it.
  if (message.heldby && message.heldby !== me.id) {
    refuse(`${people.get(message.heldby)?.displayname} holds this message. Please check with them first.`)
  }
  judge(message, call)
}

resource('/chatmessages', {
  GET: (call) => {
    const isAsked = moderatedListOf(call)
    const waiting = chatMessages
      .where((message) => message.reviewrequired && isAsked(reviewGroupOf(message)))
      .sort((a, b) => byDate(b).localeCompare(byDate(a)))
    // Continuing after a message keeps the pages in step while others are judged or arrive.
    const { entries, context } = call.pageAfter(waiting, byDate)
    // Messages for which reviewItem returns nothing are dropped after paging, so a page can be
    // shorter than its limit and still have a successor.
    return {
      chatmessages: entries.flatMap((message) => reviewItem(message, call) ?? []),
      users: usersOf(entries, call),
      context,
    }
  },

  POST: (call) => (call.has('action') ? review(call) : send(call)),

  PATCH: (call) => {
    const message = chatMessages.get(call.number('id')) ?? refuse('No such message')
    // The room has to match too, so a message can't be changed under the wrong chat's number.
    if (message.userid !== call.me.id || message.chatid !== call.number('roomid')) deny()
    message.replyexpected = call.flag('replyexpected')
  },
})
