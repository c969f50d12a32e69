/*
 * Answers for a member's session: GET puts together the parts asked for by name, POST signs in or
 * runs a named action, PATCH changes the member's own record and DELETE ends the session. The
 * tables `parts` and `actions` map names in the request to handlers, and other modules can extend
 * the first through `sessionPart`. A new email address takes two steps in PATCH: one stores it in
 * `newemail`, the other brings the key and makes it the main address.
 */
import type { MyGroup } from '../../src/records/group'
import { groups, isSupport, memberships, membersOf } from '../data/groups'
import { now } from '../data/network'
import { absolute, people, personByEmail, type Person } from '../data/people'
import { findPair, relatedPairs } from '../data/related'
import { open, refuse, resource, type Call } from '../server/server'
import { endSession, openSession } from '../server/sessions'
import { workOf } from '../data/work'

/** One's own record, without what only the server knows. */
export function myRecord(person: Person, origin: string) {
  // Whatever isn't named here goes out with `record`, so a new private field of a person must be
  // added. `aboutme` and `phone` can still be asked for as parts.
  const { password, newemail, replytime, appliedto, aboutme, phone, ...record } = person
  const url = absolute(person.profile?.url, origin)
  // Both numbers come from the same source: the location in the settings if there is one,
  // otherwise the person.
  const { lat, lng } = person.settings?.mylocation ?? person
  return { ...record, lat, lng, profile: { ...person.profile, url, turl: url } }
}

function myGroups(me: Person, origin: string): MyGroup[] {
  const { byGroup } = workOf(me)
  return memberships
    .where(({ userid }) => userid === me.id)
    .map(({ groupid, role, mysettings }) => {
      // `cga` and `dpa` leave the group and come back as one `polygon`, with `dpa` preferred. The
      // `!` relies on each membership pointing to a group that exists.
      const { cga, dpa, description, sponsors, ...group } = groups.get(groupid)!
      const members = membersOf(groupid)
      return {
        ...group,
        profile: absolute(group.profile ?? undefined, origin),
        polygon: dpa ?? cga,
        membercount: members.length,
        modcount: members.filter((one) => one.role !== 'Member').length,
        bbox: {
          swlat: group.lat - 0.1,
          swlng: group.lng - 0.1,
          nelat: group.lat + 0.1,
          nelng: group.lng + 0.1,
        },
        role,
        mysettings,
        configid: mysettings.configid,
        work: byGroup.get(groupid),
      }
    })
}

type Part = (call: Call) => object
const parts: Record<string, Part> = {
  me: ({ me, origin }) => ({ me: myRecord(me, origin) }),
  groups: ({ me, origin }) => ({ groups: myGroups(me, origin) }),
  work: ({ me }) => {
    const { work, byGroup } = workOf(me)
    return {
      work,
      groupwork: Object.fromEntries(byGroup),
      discourse: { notifications: 1, newtopics: 2, unreadtopics: 3 },
    }
  },
  aboutme: ({ me }) => ({ aboutme: me.aboutme }),
  phone: ({ me }) => ({ phone: me.phone }),
  notifications: ({ me }) => ({ notifications: me.notifications ?? {} }),
}

/** Adds a part that GET /session brings when it is asked for by name. */
export const sessionPart = (name: string, part: Part) => (parts[name] = part)

/**
 * Each sign-in through POST ends here, with undefined if nobody was found, so `refuse` has to
 * throw before a session is opened.
 */
function signIn(person: Person | undefined, call: Call) {
  if (!person) refuse("We don't know this email address. If you're new, please sign up.")
  return { user: myRecord(person, call.origin), ...openSession(person) }
}

type Action = (call: Call) => object | void
const actions: Record<string, Action> = {
  LostPassword: (call) => {
    const person = personByEmail(call.text('email')) ?? refuse("We don't know that email address.")
    console.log(`Mail to ${person.email}: ${call.origin}/settings?u=${person.id}&k=sandbox`)
  },
  Unsubscribe: (call) => {
    const person = personByEmail(call.text('email')) ?? refuse("We don't know that email address.")
    console.log(
      `Mail to ${person.email}: ${call.origin}/unsubscribe/${person.id}?u=${person.id}&k=sandbox&confirm=1`,
    )
  },
  Forget: (call) => {
    if (isSupport(call.me)) refuse('Please ask another volunteer to remove this account.', 2)
    people.delete(call.me.id)
  },
  Related: (call) => {
    const { id } = call.me
    for (const other of call.list<number>('userlist')) {
      // Skips the member, unknown ids and pairs already known to `findPair`.
      if (other !== id && people.get(other) && !findPair(id, other)) {
        relatedPairs.add({ user1: id, user2: other })
      }
    }
  },
}

const CONFIRMATION_SENT = 10

// The same key for every address; a real network's would be a secret of that mail.
const KEY = 'sandbox'

/**
 * The current address stays in use until `confirm` finds the new one in `newemail`. Members may
 * enter an address that is already theirs.
 */
function askToConfirm(call: Call) {
  const email = call.text('email')
  const owner = personByEmail(email)
  if (owner && owner !== call.me) refuse('Somebody else uses this email address.')
  call.me.newemail = email
  console.log(`Mail to ${email}: ${call.origin}/settings/confirmmail/${KEY}`)
}

function confirm(call: Call) {
  const { me } = call
  if (call.text('key') !== KEY || !me.newemail) refuse('This link is no longer valid.')
  const email = me.newemail!
  // Leaves out an earlier entry for the same address, so confirming it again moves it to the front
  // instead of listing it twice. The others lose `preferred`, which leaves exactly one.
  const others = (me.emails ?? []).filter((one) => one.email !== email)
  me.emails = [
    { id: Date.now(), email, preferred: true, ourdomain: false, added: now() },
    ...others.map((one) => ({ ...one, preferred: false })),
  ]
  Object.assign(me, { email, newemail: undefined, bouncing: false })
}

/** What the providers of outside sign-ins hand over. */
const OUTSIDE = ['googlejwt', 'googleauthcode', 'fbaccesstoken', 'yahoocodelogin', 'applecredentials']

resource('/session', {
  // An unknown name gives undefined, which `Object.assign` skips, so it adds nothing to the answer
  // and doesn't fail.
  GET: (call) => Object.assign({}, ...call.list('components').map((name) => parts[name]?.(call))),

  POST: open((call) => {
    if (call.has('action')) return (actions[call.text('action')] ?? refuse('Unknown action'))(call)
    if (call.has('u')) {
      if (call.text('k') !== 'sandbox') refuse('This link is no longer valid.')
      return signIn(people.get(call.number('u')), call)
    }
    const outside = OUTSIDE.find((name) => call.has(name))
    if (outside) {
      if (outside !== 'applecredentials' && call.text(outside) !== 'sandbox')
        refuse('The provider did not confirm who you are.')
      return signIn(people.get(5), call)
    }
    const person = personByEmail(call.text('email'))
    // An unknown address passes this test, and `signIn` then refuses it with its own message.
    if (person && person.password !== call.text('password'))
      refuse('The password is wrong. Maybe you forgot it?')
    return signIn(person, call)
  }),

  PATCH: (call) => {
    const { me } = call
    if ('displayname' in call.fields) call.text('displayname')
    if (call.has('email')) askToConfirm(call)
    if (call.has('key')) confirm(call)
    const fields = ['settings', 'displayname', 'password', 'phone', 'onholidaytill', 'relevantallowed']
    Object.assign(me, call.pick(...fields, 'newslettersallowed', 'notifications'))
    if (call.has('aboutme')) me.aboutme = { text: call.optionalText('aboutme') ?? '', timestamp: now() }
    // Comes last so that other fields sent along with the address are saved too.
    if (call.has('email')) return { ret: CONFIRMATION_SENT, status: 'Confirmation mail sent' }
  },

  DELETE: open((call) => endSession(call.headers)),
})
