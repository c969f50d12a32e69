/*
 * Answers for memberships, and for the bans, related accounts and feedback that moderators look at
 * beside them. A read picks a list by collection, keeps the rows whose group passes the test from
 * `moderatedListOf`, and cuts a page. Requests about one membership find it with `findMembership`,
 * which lets people at their own and otherwise demands a moderator; steps meant for moderators
 * alone therefore check again. Leaving and changing a role are followed by `followRoles`, which
 * brings the person's system role into line.
 */
import type { Feedback, Member, Rating } from '../../src/records/member'
import { sendModMail } from '../data/chats'
import { feedback, ratings, type StoredFeedback } from '../data/feedback'
import {
  groups,
  isSupport,
  join,
  membershipOf,
  memberships,
  moderatedBy,
  moderatedListOf,
  mustModerate,
  postingStatus,
  type SandboxMembership,
} from '../data/groups'
import { note } from '../data/logs'
import { banOf, bans, moderatedRecord } from '../data/members'
import { now } from '../data/network'
import { people, type Person } from '../data/people'
import { posts } from '../data/posts'
import { groupOfPair, relatedPairs } from '../data/related'
import { idKey, refuse, resource, type Call } from '../server/server'
import { countQueue } from '../data/work'
import { notes } from './comment'

/** The server's checks want a moderator to look at this membership. */
const isFlagged = ({ reviewrequestedat, reviewedat }: SandboxMembership) =>
  !!reviewrequestedat && !(reviewedat && reviewedat >= reviewrequestedat)

// Hands over memberships, not people: somebody flagged in two groups is in here twice, though
// `flagged` lists them once.
countQueue('spammembers', () => memberships.where(isFlagged))

const nameOf = (id: number) => ({ id, displayname: people.get(id)!.displayname })

/** Somebody's entry in the list of a group's members. */
function entry(membership: SandboxMembership, person: Person, call: Call): Member {
  const { id, userid, groupid, role, added, joincomment, ourpostingstatus, mysettings, heldby } = membership
  const { emailfrequency, eventsallowed, volunteeringallowed } = mysettings
  return {
    ...moderatedRecord(person, call),
    id,
    userid,
    groupid,
    role,
    joincomment,
    ourpostingstatus,
    joined: added,
    emailfrequency,
    eventsallowed,
    volunteeringallowed,
    settings: { ...person.settings, active: mysettings.active },
    lastmoderated: membership.lastmoderated,
    otheremails: person.emails ?? [],
    heldby: heldby ? nameOf(heldby) : null,
    autorepostsdisable: person.settings?.autorepostsdisable,
  }
}

/**
 * The first text, the id, has to match as a whole; names and addresses need only contain the
 * words. So '12' does not find id 112 unless its name or an address has a 12 in it.
 */
function isFound({ id, displayname, emails = [] }: Person, words: string) {
  const wanted = words.trim().toLowerCase()
  return [String(id), displayname.toLowerCase(), ...emails.map(({ email }) => email.toLowerCase())].some(
    (text, n) => (n ? text.includes(wanted) : text === wanted),
  )
}

interface Row {
  membership: SandboxMembership
  person: Person
}

/**
 * A result counts by being truthy: 1 keeps people with a note about them, 3 those with a
 * `bouncing` mark. Filter 5 is not here, as it lists bans and not memberships.
 */
const FILTERS: Record<string, (row: Row) => unknown> = {
  0: () => true,
  1: ({ person }) => notes.find(({ userid }) => userid === person.id),
  2: ({ membership }) => membership.role !== 'Member',
  3: ({ person }) => person.bouncing,
}
const BANNED = '5'

/**
 * Memberships of people who are gone are dropped, so that later steps can count on a person.
 */
const rowsOf = (found: SandboxMembership[]): Row[] =>
  found.flatMap((membership) => {
    const person = people.get(membership.userid)
    return person ? { membership, person } : []
  })

/**
 * The id settles the order of memberships added at the same time. Sorting and paging share this
 * key; if they differed, pages could skip or repeat rows.
 */
const keyOf = ({ membership: { added, id } }: Row) => `${added} ${idKey(id)}`

const latestFirst = (a: Row, b: Row) => (keyOf(a) < keyOf(b) ? 1 : -1)

function approved(call: Call) {
  const isAsked = moderatedListOf(call)
  const filter = call.optionalText('filter') ?? '0'
  if (filter === BANNED) return banned(call, isAsked)
  const fits = FILTERS[filter] ?? refuse('Unknown filter')
  const words = call.optionalText('search')
  const rows = rowsOf(memberships.where(({ groupid }) => isAsked(groupid)))
    .filter((row) => fits(row) && (!words || isFound(row.person, words)))
    .sort(latestFirst)
  const { entries, context } = call.pageAfter(rows, keyOf)
  return { members: entries.map(({ membership, person }) => entry(membership, person, call)), context }
}

function banned(call: Call, isAsked: (groupid: number) => boolean) {
  // Keeping only bans of people who still exist is what makes the `!` below hold.
  const found = bans.where(({ userid, groupid }) => isAsked(groupid) && people.get(userid))
  const { entries, context } = call.page(found)
  const members = entries.map(({ id, userid, groupid, bandate, bannedby }) => ({
    ...moderatedRecord(people.get(userid)!, call),
    id,
    userid,
    groupid,
    bandate,
    bannedby,
    banned: true,
  }))
  return { members, context }
}

/** One entry for each person, however many of their memberships are flagged: it belongs to no group. */
function flagged(call: Call) {
  const isAsked = moderatedListOf(call)
  const rows = rowsOf(memberships.where((one) => isFlagged(one) && isAsked(one.groupid))).sort(latestFirst)
  // The rows are latest first, so the row that stays for a person is their latest flagged
  // membership.
  const first = rows.filter(({ person }, n) => rows.findIndex((row) => row.person === person) === n)
  const { entries, context } = call.pageAfter(first, keyOf)
  const members = entries.map(({ membership, person }) => ({
    ...entry(membership, person, call),
    groupid: undefined,
  }))
  return { members, context }
}

function related(call: Call) {
  const isAsked = moderatedListOf(call)
  const pairs = relatedPairs.where((pair) => isAsked(groupOfPair(pair)))
  const { entries, context } = call.pageAfter(pairs.reverse(), ({ id }) => idKey(id))
  const seen = (id: number) => ({ ...moderatedRecord(people.get(id)!, call), userid: id })
  return { members: entries.map(({ user1, user2 }) => ({ ...seen(user2), relatedto: seen(user1) })), context }
}

function fitsFilter({ happiness, comments }: StoredFeedback, filter?: string) {
  // Feedback without a happiness counts as 'Fine', so that filter finds it too. 'Comments' looks
  // at the text alone.
  return filter === 'Comments' ? !!comments : !filter || (happiness ?? 'Fine') === filter
}

function happiness(call: Call) {
  const isAsked = moderatedListOf(call)
  const found = feedback
    .where(({ groupid, fromuser }) => isAsked(groupid) && people.get(fromuser))
    .filter((one) => fitsFilter(one, call.optionalText('filter')))
    .sort((a, b) => b.timestamp.localeCompare(a.timestamp))
  const { entries, context } = call.page(found)
  const members = entries.map(({ messageid, ...one }): Feedback => {
    const { id, displayname, email } = people.get(one.fromuser)!
    const subject = posts.get(messageid)?.subject ?? ''
    return { ...one, user: { id, displayname, email }, message: { id: messageid, subject } }
  })
  // The thumbs are neither paged nor filtered: each page carries the whole list.
  return { members, ratings: thumbs(isAsked), context }
}

const thumbs = (isAsked: (groupid: number) => boolean): Rating[] =>
  ratings
    .where(({ groupid, rater, ratee }) => isAsked(groupid) && people.get(rater) && people.get(ratee))
    .map((rating) => ({
      ...rating,
      raterdisplayname: people.get(rating.rater)!.displayname,
      rateedisplayname: people.get(rating.ratee)!.displayname,
    }))

const LISTS: Record<string, (call: Call) => object> = {
  Approved: approved,
  Spam: flagged,
  Related: related,
  Happiness: happiness,
}

/** Whose membership a request is about: one's own, or that of a member whom one moderates. */
function findMembership(call: Call): SandboxMembership {
  // An id is traded for its pair of user and group, so both forms of request end in the same check
  // and lookup.
  const { userid, groupid } = call.has('id')
    ? (memberships.get(call.number('id')) ?? refuse('No such membership'))
    : { userid: call.number('userid'), groupid: call.number('groupid') }
  // With a user and group given, somebody without the right is turned away before it shows whether
  // the membership exists.
  if (userid !== call.me.id) mustModerate(call.me, groupid)
  return membershipOf(userid, groupid) ?? refuse('Not a member of this group')
}

const REVIEWS = ['Approve', 'SpamIgnore']

const ROLES = ['Member', 'Moderator', 'Owner']

/** The changes that only moderators may make. */
function moderatorsChanges(call: Call) {
  const changes = call.pick('role', 'ourpostingstatus')
  // Without such changes no moderator is needed, which lets members save their own settings.
  if (!Object.keys(changes).length) return {}
  mustModerate(call.me, call.number('groupid'))
  if (call.has('role') && !ROLES.includes(call.text('role'))) refuse('Unknown role')
  // The raw value is replaced by what `postingStatus` makes of it, and only if it was sent;
  // otherwise the stored status would be overwritten.
  if ('ourpostingstatus' in changes) changes.ourpostingstatus = postingStatus(call, 'ourpostingstatus')
  return changes
}

function mail(call: Call) {
  const { userid: to, groupid } = findMembership(call)
  // Needed although `findMembership` checks too, since that lets people through for their own
  // membership.
  mustModerate(call.me, groupid)
  const [subject, body] = [call.optionalText('subject'), call.optionalText('body')]
  sendModMail({ groupid, from: call.me.id, to, subject, body })
  const stdmsgid = call.optionalNumber('stdmsgid')
  note('User', 'Mailed', { userid: to, byuserid: call.me.id, groupid, stdmsgid, text: subject })
}

/** Support volunteers and administrators have a role of their own. */
function followRoles(userid: number) {
  const person = people.get(userid)
  if (!person || isSupport(person)) return
  // Has to run after the membership has changed, as it looks at the groups left to moderate:
  // somebody who gives up their only one goes from 'Moderator' to 'User'.
  person.systemrole = moderatedBy(person).length ? 'Moderator' : 'User'
}

function remove({ id, userid, groupid }: SandboxMembership, { me }: Call, text?: string) {
  memberships.delete(id)
  followRoles(userid)
  note('Group', 'Left', { userid, byuserid: me.id, groupid, text })
}

/** Somebody who is no member can be banned too. */
function ban(call: Call) {
  const groupid = call.number('groupid')
  mustModerate(call.me, groupid)
  const { id: userid } = people.get(call.number('userid')) ?? refuse('No such member')
  // A second ban changes nothing: the first date and the first moderator stay.
  if (!banOf(userid, groupid)) bans.add({ userid, groupid, bandate: now(), bannedby: call.me.id })
  const membership = membershipOf(userid, groupid)
  if (membership) remove(membership, call, 'and banned them')
}

const actions: Record<string, (call: Call) => void> = {
  Unban: (call) => {
    mustModerate(call.me, call.number('groupid'))
    const ban = banOf(call.number('userid'), call.number('groupid')) ?? refuse('Nobody has banned them.')
    bans.delete(ban.id)
  },
  Hold: (call) => {
    const membership = findMembership(call)
    mustModerate(call.me, membership.groupid)
    membership.heldby = call.me.id
  },
  Release: (call) => {
    const membership = findMembership(call)
    mustModerate(call.me, membership.groupid)
    membership.heldby = null
  },
  'Leave Approved Member': mail,
  'Delete Approved Member': (call) => {
    // The mail goes first, because it looks up the membership that is removed below.
    if (call.optionalText('body')) mail(call)
    mustModerate(call.me, call.number('groupid'))
    remove(findMembership(call), call)
  },
}

resource('/memberships', {
  GET: (call) => (LISTS[call.text('collection')] ?? refuse('Unknown collection'))(call),

  PUT: (call) => {
    const { id: groupid } = groups.get(call.number('groupid')) ?? refuse('No such group')
    const { id: userid } = people.get(call.number('userid')) ?? refuse('No such member')
    // The ban holds back only people who join by themselves; a moderator can still add somebody
    // who is banned.
    if (userid !== call.me.id) mustModerate(call.me, groupid)
    else if (banOf(userid, groupid)) refuse('You can no longer join this group.')
    join(userid, groupid)
  },

  PATCH: (call) => {
    const membership = findMembership(call)
    if (call.has('action')) {
      mustModerate(call.me, membership.groupid)
      if (!REVIEWS.includes(call.text('action'))) refuse('Unknown action')
      // Both actions do the same. `isFlagged` is false once this time is no earlier than the
      // request for a review, and turns true again with a newer request.
      membership.reviewedat = now()
      return
    }
    const changes = moderatorsChanges(call)
    const mails = call.pick('emailfrequency', 'eventsallowed', 'volunteeringallowed')
    // Later spreads win: with emailfrequency 24 stored, 8 in `settings` and 0 sent as a field of
    // its own, 0 is kept. Settings that were not sent stay.
    Object.assign(membership, changes, {
      mysettings: { ...membership.mysettings, ...(call.fields.settings as object | undefined), ...mails },
    })
    if ('role' in changes) followRoles(membership.userid)
  },

  DELETE: (call) => (call.flag('ban') ? ban(call) : remove(findMembership(call), call)),

  POST: (call) => {
    if (call.has('action')) return (actions[call.text('action')] ?? refuse('Unknown action'))(call)
    // Without an action, the request marks feedback as reviewed.
    const said = feedback.get(call.number('happinessid')) ?? refuse('No such feedback')
    mustModerate(call.me, said.groupid)
    said.reviewed = true
  },
})
