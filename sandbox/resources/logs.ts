/*
 * Lists log events, latest first, with ids in them replaced by short records of what they point
 * to. A request first becomes a test, built once together with the check of the caller's rights;
 * events that pass it and match the search words are then sorted, cut to a page and filled out.
 * The count of a person's mod mails, registered for moderators, uses the same test as the list of
 * them.
 */
import type { Log, LogMessage, LogUser } from '../../src/records/log'
import { groups, moderatedListOf, mustVolunteer } from '../data/groups'
import { events, MOD_MAILS, type Event } from '../data/logs'
import { membershipsOf, tellModerators } from '../data/members'
import { people } from '../data/people'
import { posts } from '../data/posts'
import { idKey, refuse, resource, type Call } from '../server/server'
import { configs, stdmsgs } from './modconfig'

function groupPart(id?: number) {
  const group = groups.get(id)
  return group && { id: group.id, nameshort: group.nameshort, namedisplay: group.namedisplay }
}

function userPart(id?: number): LogUser | undefined {
  const person = people.get(id)
  if (!person) return undefined
  const { displayname, email, systemrole, appliedto = [] } = person
  const applied = appliedto.map((application) => groupPart(application.id)!)
  const memberof = membershipsOf(person).map((membership) => groupPart(membership.id)!)
  return { id: person.id, displayname, email, systemrole, applied, memberof }
}

/**
 * For type 'Other' the address is that of the first entry's group; other types get null.
 */
function messagePart(id?: number): LogMessage | undefined {
  const post = posts.get(id)
  if (!post) return undefined
  const { type, subject, deleted, sourceheader, fromuser, entries } = post
  return {
    id: post.id,
    type,
    subject,
    deleted,
    sourceheader,
    fromuser: userPart(fromuser),
    envelopeto: type === 'Other' ? groups.get(entries[0]?.groupid)?.groupemail : null,
    groups: entries.map(({ groupid, collection }) => ({ ...groupPart(groupid)!, collection })),
  }
}

/**
 * An id that leads nowhere leaves its part undefined, so the event still shows. Event 3 keeps the
 * bare `groupid`, event 4 gets the group itself.
 */
function record({ userid, byuserid, groupid, stdmsgid, configid, ...event }: Event): Log {
  const stdmsg = stdmsgs.get(stdmsgid)
  const config = configs.get(configid)
  return {
    ...event,
    user: userPart(userid),
    byuser: userPart(byuserid),
    // Every third entry leaves it to the app to find the group.
    ...(event.id % 3 ? { group: groupPart(groupid) } : { groupid }),
    message: messagePart(event.msgid),
    stdmsg: stdmsg && { id: stdmsg.id, title: stdmsg.title },
    config: config && { id: config.id, name: config.name },
  }
}

const isModMail =
  (id: number) =>
  ({ userid, subtype }: Event) =>
    userid === id && MOD_MAILS.includes(subtype)

tellModerators(({ id }) => ({ modmails: events.where(isModMail(id)).length }))

function asked(call: Call): (event: Event) => boolean {
  const logtype = call.text('logtype')
  if (logtype === 'user') {
    mustVolunteer(call.me)
    const id = call.number('userid')
    if (call.flag('modmailsonly')) return isModMail(id)
    // Covers both what was done to them and what they did themselves.
    return ({ userid, byuserid }) => userid === id || byuserid === id
  }
  const types = { messages: ['Message'], memberships: ['Group', 'User'] }[logtype] ?? refuse('Unknown log')
  const isAsked = moderatedListOf(call)
  return ({ type, groupid }) => types.includes(type) && isAsked(groupid)
}

/**
 * `words` must be in lower case already, as only the texts are lowered here. People and posts that
 * are gone match nothing.
 */
function matches({ userid, byuserid, msgid }: Event, words: string) {
  const [user, byuser] = [people.get(userid), people.get(byuserid)]
  const texts = [
    user?.displayname,
    user?.email,
    byuser?.displayname,
    byuser?.email,
    posts.get(msgid)?.subject,
  ]
  return texts.some((text) => text?.toLowerCase().includes(words))
}

resource('/logs', {
  GET: (call) => {
    // Blanks alone come down to an empty string, which counts as no search.
    const words = call.optionalText('search')?.trim().toLowerCase()
    const isAsked = asked(call)
    const found = events
      .where((event) => isAsked(event) && (!words || matches(event, words)))
      .sort((a, b) => b.id - a.id)
    // Pages are keyed by the id that also sets the order.
    const { entries, context } = call.pageAfter(found, ({ id }) => idKey(id))
    return { logs: entries.map(record), context }
  },
})
