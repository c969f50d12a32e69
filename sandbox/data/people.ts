/*
 * Holds the members of the sample network, finds them by address and opens new accounts. Each one
 * is built by person, which fills in defaults and lets the caller's fields override them. The id
 * of the first address and the picture paths derive from the member's id, so enrol has to set them
 * again once a new member has a number. Picture paths are stored without a host, and absolute adds
 * it when a record is sent.
 */
import type { Time } from '../../src/records/common'
import type { ModeratedUser } from '../../src/records/member'
import type { SupportedUser } from '../../src/records/support'
import type { Me } from '../../src/records/user'
import { ago, generate, now, Table } from './network'
import { locations } from './places'

type Observed = 'activedistance' | 'engagement' | 'forgotten' | 'ljuserid' | 'suspectreason' | 'tnuserid'

/** Somebody of the sample network, with what only the server knows. */
export interface Person extends Me, Pick<ModeratedUser, Observed> {
  password: string
  /** An address that they haven't confirmed yet. */
  newemail?: string
  newsfeedmodstatus?: SupportedUser['newsfeedmodstatus']
  /** How many seconds they usually take to answer. */
  replytime?: number
  /** The groups that they lately wanted to join. */
  appliedto?: { id: number; added: Time }[]
}

/**
 * nameOf runs through these first and moves to the next surname after each round of twelve: 13
 * gives index 1 in both lists, "Ben Cole". With eleven surnames, names repeat after 132. Changing
 * either list renames the generated members.
 */
const NAMES = [
  'Asha',
  'Ben',
  'Carys',
  'Dev',
  'Ellen',
  'Femi',
  'Grace',
  'Hugh',
  'Iris',
  'Jamal',
  'Kath',
  'Liam',
]
const SURNAMES = ['Bird', 'Cole', 'Dunn', 'Ellis', 'Frost', 'Gill', 'Hart', 'Ives', 'Khan', 'Lowe', 'Mistry']

/**
 * `more` is spread last and only one level deep, so `settings` or `emails` given there replace the
 * whole default. Member 2 therefore has no `notifications` in the settings. Member 5 gets 50 as
 * the id of the default address.
 */
export function person(id: number, displayname: string, email: string, more: Partial<Person> = {}): Person {
  // A name of one word leaves `lastname` undefined, and a third word would be in neither field.
  const [firstname, lastname] = displayname.split(' ')
  return {
    id,
    displayname,
    firstname,
    lastname,
    email,
    emails: [{ id: id * 10, email, preferred: true, ourdomain: false }],
    password: 'sandbox',
    profile: { url: `/pictures/face/${id}.png`, turl: `/pictures/face/${id}.png`, ours: false },
    added: ago({ days: 900 }),
    lastaccess: ago({ hours: 2 }),
    systemrole: 'User',
    permissions: [],
    trustlevel: null,
    relevantallowed: 1,
    newslettersallowed: 1,
    settings: {
      notifications: { email: true, emailmine: false, push: true, facebook: true, app: true },
      notificationmails: true,
      engagement: true,
      lastaimsshow: ago({ days: 100 }),
    },
    ...more,
  }
}

/** A name for somebody generated; the same one at every start. */
export const nameOf = (n: number) =>
  `${NAMES[n % NAMES.length]} ${SURNAMES[Math.floor(n / NAMES.length) % SURNAMES.length]}`

const all = ['Newsletter', 'SpamAdmin', 'GiftAid'] as const

/**
 * The ids of the named members are fixed because other sample data refers to them, as the related
 * pairs do to 5.
 */
export const people = new Table<Person>(() => [
  person(1, 'Morwenna Ash', 'moderator@sandbox.test', { systemrole: 'Moderator', lat: 51.51, lng: -0.13 }),
  person(2, 'Bashir Reed', 'backup@sandbox.test', {
    systemrole: 'Moderator',
    microvolunteering: true,
    settings: { notificationmails: true, engagement: true, lastaimsshow: ago({ days: 400 }) },
    emails: [
      { id: 20, email: 'backup@sandbox.test', preferred: true, ourdomain: false },
      { id: 21, email: 'bashir-2@users.sandbox.test', preferred: false, ourdomain: true },
    ],
  }),
  person(3, 'Sunita Park', 'support@sandbox.test', {
    systemrole: 'Support',
    bouncing: true,
    permissions: ['Newsletter', 'SpamAdmin'],
  }),
  person(4, 'Adam Stone', 'admin@sandbox.test', { systemrole: 'Admin', permissions: [...all] }),
  person(5, 'Mel Green', 'member@sandbox.test', {
    supporter: true,
    trustlevel: 'Basic',
    microvolunteering: true,
    replytime: 5400,
    aboutme: { text: 'I mend old furniture \\u{1fa91} and pass it on.', timestamp: ago({ days: 60 }) },
    settings: {
      notifications: { email: true, emailmine: false, push: true, facebook: true, app: true },
      mylocation: locations.get(1),
    },
  }),
  person(6, 'Nia New', 'newcomer@sandbox.test', {
    added: ago({ hours: 1 }),
    lastaccess: ago({ minutes: 1 }),
  }),
  ...generate(10, (id, n) =>
    person(id, nameOf(n), `person${id}@example.test`, { added: ago({ days: 30 + n }) }),
  ),
])

export const personByEmail = (email: string) => {
  // Case and outer spaces don't matter, and an address that isn't the preferred one finds its
  // owner too. One that is still in `newemail` doesn't.
  const wanted = email.trim().toLowerCase()
  return people.find((one) => one.emails?.some((entry) => entry.email.toLowerCase() === wanted))
}

/** Opens an account for somebody who is new here. */
export function enrol(displayname: string, email: string, more: Partial<Person> = {}): Person {
  // The number is known only after the add, so person is called with 0 and its derived values are
  // provisional.
  const added = people.add(person(0, displayname, email, { added: now(), lastaccess: now(), ...more }))
  const { id } = added
  const url = `/pictures/face/${id}.png`
  // Puts the real number in place of the 0. Only the first address is kept, and a `profile` passed
  // in `more` is overwritten.
  return Object.assign(added, {
    emails: [{ ...added.emails![0], id: id * 10 }],
    profile: { url, turl: url, ours: false },
  })
}

/** Pictures are sent as full addresses, whatever host the sandbox runs on. */
export const absolute = (url: string | undefined, origin: string) =>
  url?.startsWith('/') ? origin + url : url
