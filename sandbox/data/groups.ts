/*
 * Holds the sample groups and the memberships that tie people to them, and answers from these who
 * may do what. The permission checks come down to a person's system role and the role in their
 * membership row, which is looked up afresh each time. Helpers whose names begin with `must`
 * return something truthy or end in `deny()`, so request handlers can call them as plain
 * statements. Two more helpers turn the group named in a request into a filter that callers apply
 * to their own rows.
 */
import type { Group, MySettings, Role } from '../../src/records/group'
import type { Time } from '../../src/records/common'
import type { PostingStatus } from '../../src/records/member'
import { ago, generate, now, Table } from './network'
import { square } from './places'
import { people, type Person } from './people'
import { TOWNS } from './towns'
import { deny, refuse, type Call } from '../server/server'

/**
 * Picked by id modulo the length, so group 1 gets 'London' and group 8 wraps round to 'East'.
 * Reordering the list moves groups to other regions.
 */
const REGIONS = [
  'East',
  'London',
  'West Midlands',
  'North West',
  'Scotland',
  'Wales',
  'South East',
  'North East',
]

/**
 * A group gets a shallow copy, so the inner `duplicates` and `reposts` objects are shared between
 * groups. Replace them as a whole instead of changing them in place.
 */
export const USUAL_SETTINGS: Group['settings'] = {
  duplicates: { check: 1, offer: 7, wanted: 7 },
  reposts: { offer: 3, wanted: 7, max: 5 },
}

/**
 * `more` replaces whole fields and does not merge them: a group that passes `settings: { closed:
 * true }` has no `duplicates` or `reposts` at all, so readers must cope with their absence.
 */
function group(id: number, name: string, lat: number, lng: number, more: Partial<Group> = {}): Group {
  const nameshort = name.replaceAll(' ', '')
  return {
    id,
    nameshort,
    namedisplay: `${name} Trovana`,
    type: 'Trovana',
    region: REGIONS[id % REGIONS.length],
    tagline: `Give and get in ${name}`,
    description: `<p>Welcome to <b>${name}</b>.</p>`,
    founded: '2009-05-04',
    lat,
    lng,
    cga: square(lat, lng, 0.1),
    dpa: null,
    onmap: 1,
    publish: 1,
    onhere: 1,
    ontn: 0,
    onlovejunk: 0,
    mentored: 0,
    showjoin: 0,
    profile: `/pictures/group/${id}.svg`,
    modsemail: `${nameshort.toLowerCase()}-volunteers@sandbox.test`,
    groupemail: `${nameshort.toLowerCase()}@sandbox.test`,
    settings: { ...USUAL_SETTINGS },
    affiliationconfirmed: ago({ days: 30 }),
    affiliationconfirmedby: 1,
    lastmoderated: ago({ hours: 5 }),
    lastautoapprove: ago({ days: 3 }),
    recentautoapproves: 2,
    recentautoapprovespercent: 5,
    activemodcount: 2,
    ...more,
  }
}

/**
 * Two squares around different longitudes, with the word POLYGON taken off each so that both fit
 * inside one MULTIPOLYGON.
 */
const twoParts = `MULTIPOLYGON(${[-1.62, -1.4].map((lng) => square(52.62, lng, 0.05).replace('POLYGON', '')).join(',')})`

/**
 * The hand-made groups cover the odd cases: no outline, an unreadable outline, a position of 0, 0,
 * missing settings. Towns are numbered from 1000 by their place in `TOWNS`, so inserting one there
 * shifts the ids of those after it.
 */
export const groups = new Table<Group>(() => [
  group(1, 'Ashcombe', 52.5, -1.5, {
    description: '<p>Welcome to <b>Ashcombe</b>.</p><script>document.title = "hacked"</script>',
    dpa: square(52.5, -1.5, 0.15),
    postvisibility: square(52.5, -1.5, 0.2),
    affiliationconfirmed: ago({ days: 400 }),
    settings: {
      keywords: { offer: 'GIVING', wanted: 'SEEKING' },
      duplicates: { check: 1, offer: 14, wanted: 14 },
      reposts: { offer: 3, wanted: 7, max: 5 },
    },
    facebook: [
      { uid: 1, id: '101', name: 'Ashcombe Trovana', type: 'Page', valid: true, authdate: ago({ days: 60 }) },
      {
        uid: 2,
        id: '102',
        name: 'Ashcombe Old Page',
        type: 'Page',
        valid: false,
        authdate: ago({ days: 700 }),
      },
    ],
    sponsors: [
      {
        id: 1,
        name: 'Ashcombe Council',
        linkurl: 'https://council.example.test/',
        imageurl: '/pictures/missing.png',
        tagline: 'Waste less',
      },
    ],
  }),
  group(2, 'Birchley', 52.55, -1.42, { profile: null }),
  group(3, 'Coldwater', 52.62, -1.51, {
    mentored: 1,
    cga: twoParts,
    recentautoapprovespercent: 50,
    facebook: [{ uid: 3, id: '103', name: 'Coldwater Trovana', type: 'Page', valid: true }],
  }),
  group(4, 'Dunmere', 52.9, -1.2, {
    altlat: 53.0,
    altlng: -1.1,
    showjoin: 5,
    settings: { communityevents: 0, volunteering: 0 },
  }),
  group(5, 'Eastmoor', 53.2, -2.1, { settings: { closed: true }, recentautoapprovespercent: 49 }),
  group(6, 'Farrow', 53.22, -2.12),
  group(7, 'Gorseley', 0, 0, {
    publish: 0,
    cga: null,
    affiliationconfirmed: null,
    affiliationconfirmedby: null,
  }),
  group(8, 'Hexdale', 53.25, -2.05, {
    cga: 'POLYGON((oops',
    modsemail: undefined,
    modsmail: 'hexdale@sandbox.test',
  }),
  group(9, 'Inglemere', 53.3, -2.0, { type: 'Other' }),
  ...TOWNS.map(({ name, lat, lng, region }, n) => group(1000 + n, name, lat, lng, { region })),
])

export interface SandboxMembership {
  id: number
  userid: number
  groupid: number
  role: Role
  added: Time
  /**
   * Null is allowed here and differs from 'DEFAULT', which `joined` fills in.
   */
  ourpostingstatus: PostingStatus | null
  mysettings: MySettings
  joincomment?: string
  lastmoderated?: Time
  /** Why this member is flagged for review, and who holds the review. */
  reviewrequestedat?: Time
  reviewreason?: string
  reviewedat?: Time
  heldby?: number | null
}

const mailed = { emailfrequency: 24, eventsallowed: 1, volunteeringallowed: 1 } as const

/**
 * Each call spreads `mailed` into a new object, so changing one member's settings leaves the
 * others alone. `join` passes 0 as the id because `Table.add` puts the next free one in its place.
 */
export function joined(
  id: number,
  userid: number,
  groupid: number,
  role: Role = 'Member',
  more: Partial<SandboxMembership> = {},
): SandboxMembership {
  return {
    id,
    userid,
    groupid,
    role,
    added: ago({ days: 400 }),
    ourpostingstatus: 'DEFAULT',
    mysettings: { ...mailed },
    ...more,
  }
}

/**
 * With `active: 0` the person still moderates the group, but `isActive` is false for it.
 */
const backup = (configid: number) => ({ mysettings: { ...mailed, active: 0, configid } }) as const

/** Everybody generated is in Ashcombe, and in one more group. */
export const secondGroupOf = (n: number) => 2 + (n % 3)

/**
 * Generated people take their user id as the id of their Ashcombe membership, and that id plus
 * 100,000 for the second one. At scale 20 these are 100,000 to 100,199 and 200,000 to 200,199. The
 * offset keeps the two ranges apart, which matters because a repeated id would overwrite the
 * earlier row in the table.
 */
export const memberships = new Table<SandboxMembership>(() => [
  joined(1, 1, 1, 'Owner', {
    mysettings: { ...mailed, active: 1, configid: 1 },
    lastmoderated: ago({ hours: 5 }),
  }),
  joined(2, 1, 2, 'Moderator', { mysettings: { ...mailed, configid: 3 }, lastmoderated: ago({ hours: 5 }) }),
  joined(3, 1, 3, 'Moderator', backup(2)),
  joined(4, 1, 4),
  joined(5, 2, 1, 'Moderator', { ...backup(6), lastmoderated: ago({ days: 40 }) }),
  joined(6, 2, 2, 'Moderator', backup(3)),
  joined(7, 5, 1, 'Member', { ourpostingstatus: 'MODERATED' }),
  joined(8, 5, 4),
  ...generate(10, (id, n) => joined(id, id, 1, 'Member', { added: ago({ days: 20 + n }) })),
  ...generate(10, (id, n) =>
    joined(id + 100_000, id, secondGroupOf(n), 'Member', { added: ago({ days: 9 + n }) }),
  ),
])

/** Puts somebody into a group, unless they are there already. New members' posts are looked at first. */
export const join = (userid: number, groupid: number): SandboxMembership =>
  membershipOf(userid, groupid) ??
  memberships.add(joined(0, userid, groupid, 'Member', { added: now(), ourpostingstatus: 'MODERATED' }))

const STATUSES: PostingStatus[] = ['MODERATED', 'DEFAULT', 'PROHIBITED']

/** Reads a posting status that a moderator sends, under either of its names for unmoderated members. */
export function postingStatus(call: Call, name: string): PostingStatus | null {
  const sent = call.optionalText(name)
  // Absent and empty text both give null, so a caller can tell that no status was sent from one
  // that is unknown.
  if (!sent) return null
  const wanted = sent === 'UNMODERATED' ? 'DEFAULT' : sent
  return STATUSES.find((status) => status === wanted) ?? refuse('Unknown posting status')
}

/**
 * Returns the first match, or undefined for somebody who is not in the group. It relies on there
 * being one row for each person and group, which `join` keeps by looking here before it adds.
 */
export const membershipOf = (userid: number, groupid: number) =>
  memberships.find((membership) => membership.userid === userid && membership.groupid === groupid)

export const isSupport = (person: Person) => ['Support', 'Admin'].includes(person.systemrole ?? '')

/**
 * Support and Admin pass without any membership; for others a plain 'Member' role is not enough.
 */
export const moderates = (person: Person, groupid: number) =>
  isSupport(person) || ['Moderator', 'Owner'].includes(membershipOf(person.id, groupid)?.role ?? '')

/** The groups that somebody moderates, without those that they reach only through Support rights. */
export const moderatedBy = (person: Person) =>
  memberships
    .where(({ userid, role }) => userid === person.id && role !== 'Member')
    .map(({ groupid }) => groupid)

/**
 * A missing `active` counts as active, and only a falsy value that is present switches it off. Of
 * the first three samples, 1 has the value 1 and 2 has none, so both are active, while 3 has 0 and
 * is not.
 */
export const isActive = ({ mysettings }: SandboxMembership) =>
  mysettings.active === undefined || !!mysettings.active

export const mustModerate = (person: Person, groupid: number) => moderates(person, groupid) || deny()

export const isVolunteer = (person: Person) => isSupport(person) || moderatedBy(person).length > 0

/** For moderators' resources that belong to no group. */
export const mustVolunteer = (person: Person) => isVolunteer(person) || deny()

/** Whether a group belongs to the list that a moderator asks for: one group's, or that of all their own. */
export function moderatedListOf(call: Call): (groupid?: number | null) => boolean {
  const asked = call.optionalNumber('groupid')
  // -2 asks for the rows of all groups and needs Support rights. The checks run here, before the
  // filter is handed out, so a refused request does not get as far as reading rows. An id of 0 is
  // treated like none.
  if (asked === -2) mustSupport(call.me)
  else if (asked) mustModerate(call.me, asked)
  else mustVolunteer(call.me)
  // Worked out once for each request, so the filter does not notice memberships that change
  // afterwards.
  const mine = asked ? [asked] : moderatedBy(call.me)
  // With -2 even rows without a group pass. Otherwise a null or missing group fails, also for
  // Support.
  return (groupid) => asked === -2 || (!!groupid && mine.includes(groupid))
}

/** The same for what members may see: that of their own groups, and for visitors all. */
export function memberListOf(call: Call): (groupid: number) => boolean {
  const asked = call.optionalNumber('groupid')
  const { visitor } = call
  // A group that is named decides alone, and membership counts only when none is. It is then
  // looked up for each row, so a group joined in the meantime is included.
  return (groupid) => (asked ? groupid === asked : !visitor || !!membershipOf(visitor.id, groupid))
}

/**
 * Being a 'Moderator' of the group does not suffice here, unlike in `mustModerate`.
 */
export const mustOwn = (person: Person, groupid: number) =>
  isSupport(person) || membershipOf(person.id, groupid)?.role === 'Owner' || deny()

export const mustSupport = (person: Person) => isSupport(person) || deny()

/**
 * The permission has to be listed on the person. Support rights do not stand in for it, and a
 * person without a list is denied.
 */
export const mustHave = (person: Person, permission: NonNullable<Person['permissions']>[number]) =>
  person.permissions?.includes(permission) || deny()

/**
 * Gives membership rows, not people, and skips those whose user is no longer in the `people`
 * table, so callers can look the person up.
 */
export const membersOf = (groupid: number) =>
  memberships.where((membership) => membership.groupid === groupid && people.get(membership.userid))
