/*
 * Answers requests about accounts: looking them up, creating, changing, rating, merging and
 * deleting them. What a GET tells about a person goes through `seen`, which picks the record by
 * the asker's role. Several of the changes start with `mine`, which finds the account and checks
 * that the asker may touch it. The helpers refuse by throwing, so the code after a check runs only
 * if it passed, and checks must stand before the first write.
 */
import type { User } from '../../src/records/user'
import { ratings } from '../data/feedback'
import {
  isSupport,
  isVolunteer,
  membershipOf,
  memberships,
  moderates,
  mustModerate,
  mustSupport,
  mustVolunteer,
  postingStatus,
} from '../data/groups'
import { moderatedRecord, publicRecord } from '../data/members'
import { now } from '../data/network'
import { enrol, people, personByEmail, type Person } from '../data/people'
import { profileOf } from '../data/profiles'
import { joinAccounts } from '../data/related'
import { spammerWarning } from '../data/spammers'
import { deny, open, refuse, resource, type Call } from '../server/server'
import { supportedRecord } from '../data/support'
import { myRecord } from './session'

/** Somebody as far as the asker may see them. */
function seen(person: Person, call: Call): User {
  const { visitor, origin } = call
  // Support is tested first, so somebody who passes both tests gets the support record. Both roles
  // come before the comparison with oneself, so volunteers and support get these records of
  // themselves too.
  if (visitor && isSupport(visitor)) return supportedRecord(person, call)
  if (visitor && isVolunteer(visitor)) return moderatedRecord(person, call)
  return visitor === person ? myRecord(person, origin) : publicRecord(person, origin)
}

function found(call: Call) {
  mustSupport(call.me)
  const wanted = call.text('search').trim().toLowerCase()
  // Digits alone are an id, matched exactly: `14` finds account 14 but not 114. Anything else is
  // looked for inside names and addresses.
  if (/^\d+$/.test(wanted)) return people.where(({ id }) => id === Number(wanted))

  return people.where(
    ({ displayname, emails = [] }) =>
      displayname.toLowerCase().includes(wanted) ||
      emails.some(({ email }) => email.toLowerCase().includes(wanted)),
  )
}

/** Whose account a change is about: one's own, or that of a member whom one moderates. */
function mine(call: Call): Person {
  const person = people.get(call.number('id')) ?? refuse('No such member')
  const isModerated = memberships.find(
    ({ userid, groupid }) => userid === person.id && moderates(call.me, groupid),
  )
  return person === call.me || isSupport(call.me) || isModerated ? person : deny()
}

/**
 * A new rating replaces the earlier one by the same rater, and an empty one only withdraws it.
 * Reason and text are read before the deletion, so a Down without them is refused while the
 * earlier rating still stands.
 */
function rate(call: Call) {
  const { me } = call
  const ratee = people.get(call.number('ratee')) ?? refuse('No such member')
  if (ratee === me) refuse("You can't rate yourself.")
  const rating = call.optionalText('rating')
  if (rating && rating !== 'Up' && rating !== 'Down') refuse('Unknown rating')
  const isDown = rating === 'Down'
  const reason = isDown ? call.text('reason') : null
  const text = isDown ? call.text('text') : null

  const earlier = ratings.find((one) => one.rater === me.id && one.ratee === ratee.id)
  if (earlier) ratings.delete(earlier.id)
  if (!rating) return
  const theirs = memberships.where(({ userid }) => userid === ratee.id).map(({ groupid }) => groupid)
  // The group decides who may review the rating later. With the ratee in groups 3 and 7, a rater
  // from 7 gives 7, a rater from neither gives 3, and a ratee without groups gives 0.
  ratings.add({
    rater: me.id,
    ratee: ratee.id,
    rating: rating as 'Up' | 'Down',
    reason,
    text,
    timestamp: now(),
    groupid: theirs.find((groupid) => membershipOf(me.id, groupid)) ?? theirs[0] ?? 0,
    reviewrequired: isDown,
  })
}

function merge(call: Call) {
  mustVolunteer(call.me)
  // The reason is not kept here; reading it refuses a merge that gives none.
  call.text('reason')
  const account = (n: number) =>
    (call.has(`id${n}`) ? people.get(call.number(`id${n}`)) : personByEmail(call.text(`email${n}`))) ??
    refuse("We don't know one of these accounts.")
  const [gone, stays] = [account(1), account(2)]
  if (gone === stays) refuse('These are the same account already.')
  joinAccounts(gone, stays)
}

const actions: Record<string, (call: Call) => void> = {
  Rate: rate,
  Merge: merge,
  RatingReviewed: (call) => {
    const rating = ratings.get(call.number('ratingid')) ?? refuse('No such rating')
    mustModerate(call.me, rating.groupid)
    rating.reviewrequired = false
  },
  Unbounce: (call) => {
    mine(call).bouncing = false
  },
  AddEmail: (call) => {
    mustSupport(call.me)
    const person = mine(call)
    const email = call.text('email')
    if (personByEmail(email)) refuse('This address belongs to an account already.')
    const preferred = call.flag('primary')
    // A new main address takes the mark from the others and also ends the bouncing; a further
    // address leaves both as they are.
    const others = (person.emails ?? []).map((one) => (preferred ? { ...one, preferred: false } : one))
    person.emails = [...others, { id: Date.now(), email, preferred, ourdomain: false, added: now() }]
    if (preferred) Object.assign(person, { email, bouncing: false })
  },
  RemoveEmail: (call) => {
    const person = mine(call)
    const email = call.text('email')
    if (!person.emails?.some((one) => one.email === email)) refuse('This address belongs to another account.')
    person.emails = person.emails.filter((one) => one.email !== email)
    // When the main address goes, the first one left that is not marked `ourdomain` takes its
    // place, or none if there is no such address.
    if (person.email === email) person.email = person.emails.find(({ ourdomain }) => !ourdomain)?.email
  },
}

const SUPPORT_ONLY = ['password', 'newsfeedmodstatus']

function changeMembership(userid: number, call: Call) {
  const groupid = call.number('groupid')
  mustModerate(call.me, groupid)
  const membership = membershipOf(userid, groupid) ?? refuse('Not a member of this group')
  if ('ourPostingStatus' in call.fields) membership.ourpostingstatus = postingStatus(call, 'ourPostingStatus')
  Object.assign(membership.mysettings, call.pick('emailfrequency'))
}

resource('/user', {
  GET: open((call) => {
    // The three forms are tried in this order: an address to check, a search, an id. The handler
    // is open, but a search still needs somebody signed in, since `found` reads `call.me`.
    if (call.has('email')) {
      const owner = personByEmail(call.text('email'))
      return { inuse: !!owner && owner !== call.visitor }
    }
    if (call.has('search')) return { users: found(call).map((person) => seen(person, call)) }
    const person = people.get(call.number('id'))
    if (!person) return {}
    // Without the flag this is `false`, which spreads to nothing.
    const info = call.flag('info') && { info: profileOf(person, call.visitor) }
    return { user: { ...spammerWarning(person), ...seen(person, call), ...info } }
  }),

  PUT: open((call) => {
    const email = call.text('email')
    const known = personByEmail(email)
    if (known) {
      // Moderators add people to their groups by address, so they are told whose it is.
      if (call.visitor && isVolunteer(call.visitor)) return { id: known.id }
      refuse('That email address is already in use. Please sign in instead.')
    }
    const name = ['firstname', 'lastname'].flatMap((field) => call.optionalText(field) ?? []).join(' ')
    const password = call.optionalText('password')
    const made = password ?? Math.random().toString(36).slice(2, 10)
    const { id } = enrol(name || email.replace(/@.*/, ''), email, { password: made })
    // A made-up password is sent back, since the caller could not know it otherwise; a chosen one
    // is not repeated.
    return { id, ...(!password && { password: made }) }
  }),

  PATCH: (call) => {
    const person = mine(call)
    if (SUPPORT_ONLY.some((field) => call.has(field))) mustSupport(call.me)
    // The group part can refuse, so it runs before anything is written to the person.
    if (call.has('groupid')) changeMembership(person.id, call)
    Object.assign(
      person,
      call.pick('trustlevel', 'settings', 'relevantallowed', 'newslettersallowed', ...SUPPORT_ONLY),
    )
  },

  POST: (call) => {
    // A click in a re-engagement mail, which the network only counts.
    if (call.has('engageid')) return
    return (actions[call.text('action')] ?? refuse('Unknown action'))(call)
  },

  DELETE: (call) => {
    mustSupport(call.me)
    if (!people.delete(call.number('id'))) refuse('No such member')
  },
})
