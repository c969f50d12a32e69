/*
 * Registers '/newsfeed', where threads and replies share one table and a thread is an item that is
 * its own head. GET gives a count of new threads, a single item with its authors built in, or a
 * page of threads with the authors in a separate map. POST writes an item unless it names an
 * action, which then runs on an item the caller may see. The 'Seen' action moves the mark in
 * `seen` from which the count is worked out.
 */
import type { NewsItem } from '../../src/records/newsfeed'
import { groups, isVolunteer, memberships, mustVolunteer } from '../data/groups'
import { now, Table } from '../data/network'
import {
  authorRecord,
  authorsOf,
  maySee,
  news,
  newsRecord,
  notify,
  repliesTo,
  type StoredNews,
} from '../data/news'
import { people, type Person } from '../data/people'
import { uploaded } from '../data/posts'
import { milesBetween } from '../data/profiles'
import { deny, refuse, resource, type Call } from '../server/server'

const PAGE = 10
const NEARBY = 10
const METRES_PER_MILE = 1609

/** The newest thread that each person has seen. */
const seen = new Table<{ id: number; userid: number; newest: string }>(() => [])

/**
 * Holds because write gives a new thread its own id as its head.
 */
const isThread = ({ id, threadhead }: StoredNews) => id === threadhead

/**
 * The first membership found counts as home; somebody without any has none.
 */
const homeGroupOf = (person: Person) => memberships.find(({ userid }) => userid === person.id)?.groupid

function isNear(call: Call): (item: StoredNews) => boolean {
  const { me } = call
  const distance = call.optionalText('distance')
  // Apart from the word 'nearby', the distance is in metres: 16090 / 1609 gives 10 miles. Without
  // a distance this is 0, which means no limit.
  const miles = distance === 'nearby' ? NEARBY : (call.optionalNumber('distance') ?? 0) / METRES_PER_MILE
  // The person's own location goes before that of the home group.
  const here = me.settings?.mylocation ?? groups.get(homeGroupOf(me))
  return ({ groupid }) => {
    const away = milesBetween(here, groups.get(groupid))
    // A thread whose distance cannot be worked out is kept rather than hidden.
    return !miles || away === null || away <= miles
  }
}

/**
 * The newest come first, and paging relies on that order because its key is `added`.
 */
const threadsFor = (person: Person) =>
  news
    .where((item) => isThread(item) && !item.deleted && maySee(item, person))
    .sort((a, b) => b.added.localeCompare(a.added))

function countNew({ me }: Call) {
  const newest = seen.find(({ userid }) => userid === me.id)?.newest ?? ''
  // Replies do not count, since threadsFor returns only heads, and neither do one's own threads.
  return threadsFor(me).filter(({ added, userid }) => added > newest && userid !== me.id).length
}

const authorOf = (id: number | undefined, call: Call) => {
  const person = people.get(id)
  return person && authorRecord(person, call)
}

/** The records of everybody who has written in some threads, by their ids. */
const usersIn = (items: NewsItem[], call: Call) =>
  Object.fromEntries(authorsOf(items).map((id) => [id, authorOf(id, call)]))

/** An item fetched by itself brings its authors' records in place of their ids. */
const withAuthors = (
  { userid, replies, ...item }: NewsItem,
  users: ReturnType<typeof usersIn>,
): NewsItem => ({
  ...item,
  user: users[userid!],
  replies: replies?.map((reply) => withAuthors(reply, users)),
})

function find(call: Call): StoredNews {
  const item = news.get(call.number('id'))
  // A missing item and one that may not be seen get the same answer, so the caller cannot tell
  // them apart.
  return item && maySee(item, call.me) ? item : refuse("This isn't there any more.")
}

function mayChange(call: Call): StoredNews {
  const item = find(call)
  return item.userid === call.me.id || isVolunteer(call.me) ? item : deny()
}

/** Tells those who have written in a thread that somebody else has. */
function tellOthers(answer: StoredNews) {
  const head = news.get(answer.threadhead)!
  notify(head.userid, 'CommentOnYourPost', answer.userid, answer.id)
  const others = news.where(({ threadhead }) => threadhead === head.id).map(({ userid }) => userid)
  // The set gives each person one notice, however many replies they wrote. The starter was told
  // above with a different kind of notice, and so is skipped here.
  for (const userid of new Set(others)) {
    if (userid !== head.userid && !head.unfollowedby.includes(userid)) {
      notify(userid, 'CommentOnCommented', answer.userid, answer.id)
    }
  }
}

function write(call: Call) {
  const { me } = call
  const message = call.text('message')
  const replyto = call.optionalNumber('replyto')
  // A missing or zero `replyto` starts a new thread.
  const answered = replyto ? (news.get(replyto) ?? refuse("This isn't there any more.")) : undefined
  // Whether a thread is closed is kept on its head, so a reply to a reply has to look there and
  // not at the item it answers.
  if (answered && news.get(answered.threadhead)?.closed) refuse('This thread is closed to new replies.')
  // A reply to item 12 in thread 7 gets replyto 12 and threadhead 7. A new thread gets 0 for now,
  // because its id is known only after adding. Items by somebody who is suppressed are hidden from
  // the start, under their own id.
  const item = news.add({
    type: 'Message',
    message,
    userid: me.id,
    added: now(),
    groupid: homeGroupOf(me),
    replyto: replyto ?? null,
    threadhead: answered?.threadhead ?? 0,
    lovedby: [],
    unfollowedby: [],
    image: call.has('imageid') ? uploaded(call.number('imageid')) : null,
    hiddenby: me.newsfeedmodstatus === 'Suppressed' ? me.id : null,
  })
  // Both branches need the id from the lines above. Setting the head afterwards relies on news.add
  // returning the stored row itself.
  if (answered) tellOthers(item)
  else item.threadhead = item.id
  return { id: item.id }
}

/**
 * Always goes under the head, even when the item referred is itself a reply. It has no text; the
 * type alone carries the meaning.
 */
function refer(item: StoredNews, { me }: Call, type: string) {
  mustVolunteer(me)
  news.add({
    type,
    message: null,
    userid: me.id,
    added: now(),
    replyto: item.threadhead,
    threadhead: item.threadhead,
    lovedby: [],
    unfollowedby: [],
  })
}

const actions: Record<string, (item: StoredNews, call: Call) => void> = {
  Love: (item, { me }) => {
    // A second love changes nothing and sends no second notice.
    if (item.lovedby.includes(me.id)) return
    item.lovedby.push(me.id)
    notify(item.userid, isThread(item) ? 'LovedPost' : 'LovedComment', me.id, item.id)
  },
  Unlove: (item, { me }) => {
    item.lovedby = item.lovedby.filter((id) => id !== me.id)
  },
  // `void` drops the new length that push returns, so the action answers with nothing like the
  // others.
  Unfollow: (item, { me }) => void item.unfollowedby.push(me.id),
  Seen: ({ added }, { me }) => {
    const mine = seen.find(({ userid }) => userid === me.id) ?? seen.add({ userid: me.id, newest: '' })
    // The mark only moves forward, so reporting an older thread as seen does not make newer ones
    // count again.
    if (added > mine.newest) mine.newest = added
  },
  Report: (item, call) => {
    const reason = call.optionalText('reason') || 'No reason given'
    // The mail is only written to the console.
    console.log(
      `Mail to volunteers: ${call.me.displayname} reports ${call.origin}/chitchat/${item.id}: ${reason}`,
    )
  },
  Unhide: (item, { me }) => {
    mustVolunteer(me)
    item.hiddenby = null
  },
  ReferToOffer: (item, call) => refer(item, call, 'ReferToOffer'),
  ReferToWanted: (item, call) => refer(item, call, 'ReferToWanted'),
  ReferToTaken: (item, call) => refer(item, call, 'ReferToTaken'),
  // The misspelt word is part of the interface.
  ReferToRecived: (item, call) => refer(item, call, 'ReferToReceived'),
}

resource('/newsfeed', {
  GET: (call) => {
    if (call.flag('count')) return { unseencount: countNew(call) }
    if (call.has('id')) {
      const item = find(call)
      // Stays undefined unless asked for. Ids without a known person become empty arrays, which
      // flatMap drops.
      const lovelist = call.flag('lovelist')
        ? item.lovedby.flatMap((id) => authorOf(id, call) ?? [])
        : undefined
      const record = newsRecord(item, call)
      return { newsfeed: { ...withAuthors(record, usersIn([record], call)), lovelist } }
    }
    const near = threadsFor(call.me).filter(isNear(call))
    // The cut is made before the records are built, so only the threads on this page are turned
    // into records.
    const { entries, context } = call.pageAfter(near, ({ added }) => added, PAGE)
    const newsfeeds = entries.map((item) => newsRecord(item, call))
    return { newsfeeds, users: usersIn(newsfeeds, call), context }
  },

  POST: (call) => {
    if (!call.has('action')) return write(call)
    // The action is looked up first, so an unknown one is refused whatever the item.
    const act = actions[call.text('action')] ?? refuse('Unknown action')
    return act(find(call), call)
  },

  PATCH: (call) => void Object.assign(mayChange(call), { message: call.text('message') }),

  DELETE: (call) => {
    const item = mayChange(call)
    // Nothing leaves the table. The item and what repliesTo finds for it get the same time and the
    // same person.
    const gone = { deleted: now(), deletedby: call.me.id }
    Object.assign(item, gone)
    for (const reply of repliesTo(item.id)) Object.assign(reply, gone)
  },
})
