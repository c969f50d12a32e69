// Members with notes, flags and histories for moderators.
import { joined, memberships, type SandboxMembership } from '../groups'
import { ago } from '../network'
import { people, person, type Person } from '../people'
import { locations } from '../places'

/**
 * Seeds people and their memberships, two collections tied together by user id, the second
 * argument of joined. The ids are fixed because the sample chats, news and map posts name the same
 * people by number. near builds a whole settings object, so it would replace other settings spread
 * before it. Everything is made inside functions, which puts off reading the clock and the places
 * until they run.
 */
const near = (id: number) => ({ settings: { mylocation: locations.get(id), notificationmails: true } })

/**
 * The eleven names at the end become people 25 to 35, with an address made from the first name in
 * lower case, so first names there must differ. The applications of person 11 lie 3, 13, 23 and 33
 * days back.
 */
const samplePeople = (): Person[] => [
  person(7, 'Melanie Green', 'mel.green@example.test', { added: ago({ days: 40 }) }),
  person(8, 'Oscar Finch', 'oscar@example.test'),
  person(9, 'Priya Nair', 'priya@example.test', { supporter: true, ...near(1) }),
  person(10, 'Tom Barker', 'tom@example.test'),
  person(11, 'Gwen Holt', 'gwen@example.test', {
    activedistance: 51,
    appliedto: [5, 8, 1000, 1001].map((id, day) => ({ id, added: ago({ days: 3 + 10 * day }) })),
  }),
  person(12, 'Lou Vance', 'lou-g1@partner.example.test', { ljuserid: 4711, tnuserid: 815 }),
  person(13, 'Frank Moss', 'frank@example.test', { bouncing: true }),
  person(14, 'Vera Quill', 'vera@example.test'),
  person(15, 'Harriet Lane', 'harriet@example.test', { deleted: ago({ days: 2 }) }),
  person(16, 'Deleted User #16', 'gone16@example.test', {
    deleted: ago({ days: 40 }),
    forgotten: ago({ days: 26 }),
  }),
  person(17, '=1+1, "x"', 'formula@example.test'),
  person(18, 'Rosa Lind', 'rosa@example.test', { suspectreason: 'Joined many groups quickly', ...near(1) }),
  person(19, 'Ned Farr', 'ned@example.test', { lastaccess: ago({ days: 183 }), engagement: 'Inactive' }),
  person(20, 'Una Petrov', 'una@example.test', { engagement: 'At Risk' }),
  person(21, 'Kurt Wild', 'kurt@example.test'),
  person(22, 'Dana Crook', 'dana@example.test'),
  person(23, 'Pia Good', 'pia@example.test', { engagement: 'Obsessed' }),
  person(24, 'Ivo Hart', 'ivo@example.test'),
  ...[
    'Wendy Marsh',
    'Amir Shah',
    'Joan Pike',
    'Rhys Bevan',
    'Clara Webb',
    'Otis Boyd',
    'Ines Rocha',
    'Karl Dunn',
    'Maya Ellis',
    'Pat Riley',
    'Sam Okoro',
  ].map((name, n) =>
    person(25 + n, name, `${name.split(' ')[0]!.toLowerCase()}@example.test`, { trustlevel: 'Moderate' }),
  ),
]

/**
 * A new object for each membership to spread. Five carry it: three of the four of person 18, and
 * those of 19 and 20, which are also held by a volunteer.
 */
const flagged = () => ({
  reviewrequestedat: ago({ hours: 20 }),
  reviewreason: 'Joined several groups far apart',
})

/**
 * Membership ids are given by hand and must not collide with the runs made by map: 16 to 20, 32 to
 * 35, 40 to 50 and 60 to 63. Lengthening the group list of person 11 by one would run into 21.
 * Persons 25 to 35 take groups 1 and 2 in turn.
 */
const sampleMemberships = (): SandboxMembership[] => [
  joined(11, 7, 1, 'Member', { added: ago({ days: 20 }), joincomment: 'Moving house, lots to pass on.' }),
  joined(12, 8, 1),
  joined(70, 4, 1, 'Moderator'),
  joined(13, 9, 1),
  joined(14, 9, 2),
  joined(15, 10, 1, 'Member', { ourpostingstatus: 'PROHIBITED' }),
  ...[1, 2, 3, 4, 6].map((groupid, n) =>
    joined(16 + n, 11, groupid, 'Member', { added: ago({ days: 29 + n }) }),
  ),
  joined(21, 12, 1),
  joined(22, 13, 1),
  joined(23, 15, 1),
  joined(24, 16, 1),
  joined(25, 17, 1),
  joined(26, 18, 1, 'Member', { added: ago({ days: 2 }), ...flagged() }),
  joined(27, 18, 2, 'Member', { added: ago({ days: 1 }), ...flagged() }),
  joined(28, 18, 3, 'Member', { added: ago({ days: 60 }) }),
  joined(29, 18, 5, 'Member', { added: ago({ hours: 21 }), ...flagged() }),
  joined(30, 19, 1, 'Member', { ...flagged(), heldby: 1 }),
  joined(31, 20, 1, 'Member', { ...flagged(), heldby: 2 }),
  ...[21, 22, 23, 24].map((userid, n) => joined(32 + n, userid, 1)),
  ...Array.from({ length: 11 }, (_, n) => joined(40 + n, 25 + n, 1 + (n % 2))),
  ...[5, 6, 7, 8].map((groupid, n) =>
    joined(60 + n, 14, groupid, 'Member', { added: ago({ days: 90 + n }) }),
  ),
]

people.seed(samplePeople)
memberships.seed(sampleMemberships)
