/*
 * Builds the records in which people are sent out, in a public form and a fuller one for
 * moderators, and keeps the list of bans. The moderators' record starts from the public one and
 * adds memberships, applications and whatever other modules have registered through
 * `tellModerators`.
 */
import type { Time } from '../../src/records/common'
import type { Membership, ModeratedUser } from '../../src/records/member'
import type { User } from '../../src/records/user'
import { groups, memberships } from './groups'
import { ago, Table } from './network'
import { absolute, type Person } from './people'
import type { Call } from '../server/server'

interface Ban {
  id: number
  userid: number
  groupid: number
  bandate: Time
  bannedby: number
}

/** Who may not join a group again. */
export const bans = new Table<Ban>(() => [
  { id: 1, userid: 14, groupid: 1, bandate: ago({ days: 12 }), bannedby: 1 },
  { id: 2, userid: 14, groupid: 4, bandate: ago({ days: 80 }), bannedby: 3 },
])

export const banOf = (userid: number, groupid: number) =>
  bans.find((ban) => ban.userid === userid && ban.groupid === groupid)

/** Somebody as everybody may see them. */
export function publicRecord(person: Person, origin: string): User {
  // Fields are listed one by one, so a new field of a person stays private until it is added here.
  // Of the settings only `showmod` goes out.
  const { id, displayname, profile, added, systemrole, supporter, settings } = person
  const url = absolute(profile?.url, origin)
  return {
    id,
    displayname,
    profile: { ...profile, url, turl: url },
    added,
    systemrole,
    supporter,
    settings: { showmod: settings?.showmod },
  }
}

export const membershipsOf = (person: Person): Membership[] =>
  memberships
    .where(({ userid }) => userid === person.id)
    .map(({ id, groupid, mysettings, heldby, joincomment, ...membership }) => {
      // The outgoing `id` is the group's, and the row's own id moves to `membershipid`. `heldby`
      // and `joincomment` are left out.
      const { type, nameshort, namedisplay } = groups.get(groupid)!
      const { emailfrequency, eventsallowed, volunteeringallowed } = mysettings
      return {
        ...membership,
        emailfrequency,
        eventsallowed,
        volunteeringallowed,
        id: groupid,
        membershipid: id,
        type,
        nameshort,
        namedisplay,
        collection: 'Approved',
      }
    })

type Knowledge = (person: Person, call: Call) => Partial<ModeratedUser>
/**
 * Runs in order of registration, and a later entry overrides fields of the same name.
 */
const knowledge: Knowledge[] = []

/** Registers further fields for the user records that moderators get. */
export const tellModerators = (about: Knowledge) => knowledge.push(about)

/** Somebody as moderators see them. */
export function moderatedRecord(person: Person, call: Call): ModeratedUser {
  // The opposite of the public record: what is not named here is passed on, so a field that
  // moderators must not see has to be added to this list.
  const { password, newemail, replytime, persistent, aboutme, phone, appliedto = [], ...record } = person
  // The order counts: the public record cuts the settings down, and the next object puts them back
  // in full. `record` is a new object, so the stored person is not changed.
  return Object.assign(
    record,
    publicRecord(person, call.origin),
    {
      settings: person.settings,
      memberof: membershipsOf(person),
      applied: appliedto.map(({ id, added }) => {
        const { nameshort, namedisplay } = groups.get(id)!
        return { id, userid: person.id, nameshort, namedisplay, added }
      }),
      logins: [{ id: person.id, type: 'Native', lastaccess: person.lastaccess }],
    },
    ...knowledge.map((about) => about(person, call)),
  )
}
