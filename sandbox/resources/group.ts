/*
 * Lists groups, shows one in full, and lets volunteers change, found or unlink them, all on the
 * shared groups table. The list sends only whitelisted fields, with more of them for Support. The
 * full view adds figures worked out from the memberships, and includes areas, sponsors and
 * volunteers only when flagged. Changes go straight into the stored record, so each branch checks
 * permission before its first assignment.
 */
import type { Group } from '../../src/records/group'
import {
  groups,
  memberships,
  membershipOf,
  membersOf,
  mustModerate,
  mustOwn,
  mustSupport,
  USUAL_SETTINGS,
} from '../data/groups'
import { now } from '../data/network'
import { absolute, people } from '../data/people'
import { open, refuse, resource, type Call } from '../server/server'

const EVERYWHERE = [
  'id',
  'nameshort',
  'namedisplay',
  'type',
  'region',
  'tagline',
  'lat',
  'lng',
  'altlat',
  'altlng',
]
/**
 * A stored field that isn't named here or in FOR_SUPPORT stays out of the list until it is added.
 */
const LISTED = [...EVERYWHERE, 'onmap', 'publish', 'showjoin', 'mentored']
const FOR_SUPPORT = [
  'founded',
  'onhere',
  'ontn',
  'onlovejunk',
  'affiliationconfirmed',
  'lastautoapprove',
  'recentautoapproves',
  'recentautoapprovespercent',
  'activemodcount',
  'lastmoderated',
  'backupownersactive',
  'backupmodsactive',
]

/**
 * Digits alone are taken as an id, anything else as a short name in upper or lower case. A short
 * name made only of digits can't be found this way.
 */
function find(id: string): Group {
  const name = id.toLowerCase()
  const group = /^\d+$/.test(id)
    ? groups.get(Number(id))
    : groups.find((one) => one.nameshort.toLowerCase() === name)
  return group ?? refuse('No such group')
}

function whole(call: Call) {
  // The areas and sponsors are split off so that `...group` doesn't send them unasked; the flags
  // below put them back.
  const { cga, dpa, sponsors, ...group } = find(call.text('id'))
  const members = membersOf(group.id)
  const volunteers = members.filter(({ role }) => role !== 'Member')
  return {
    ...group,
    profile: absolute(group.profile ?? undefined, call.origin),
    membercount: members.length,
    modcount: volunteers.length,
    myrole: call.visitor && membershipOf(call.visitor.id, group.id)?.role,
    url: `${call.origin}/explore/${group.nameshort}`,
    ...(call.flag('polygon') && { cga, dpa }),
    ...(call.flag('sponsors') && {
      sponsors: sponsors?.map((one) => ({ ...one, imageurl: absolute(one.imageurl, call.origin) })) ?? [],
    }),
    ...(call.flag('showmods') && {
      showmods: volunteers.map(({ userid }) => {
        // Relies on a person existing for each volunteer's membership; without one, this throws.
        const { id, displayname, profile } = people.get(userid)!
        return { id, displayname, profile: { url: absolute(profile?.url, call.origin) } }
      }),
    }),
  }
}

resource('/groups', {
  GET: open((call) => {
    // Only the wider set of fields needs a Support volunteer.
    if (call.flag('support')) mustSupport(call.me)
    const fields = call.flag('support') ? [...LISTED, ...FOR_SUPPORT] : LISTED
    // Without a grouptype, a group's type is compared with itself, so no group is dropped. The
    // areas go out under other names than they are stored: cga as polyofficial, dpa as poly.
    return {
      groups: groups
        .where(({ type }) => type === (call.optionalText('grouptype') ?? type))
        .map((group) => ({
          ...Object.fromEntries(Object.entries(group).filter(([name]) => fields.includes(name))),
          modsmail: group.modsemail ?? group.modsmail,
          profile: absolute(group.profile ?? undefined, call.origin),
          polyofficial: group.cga,
          poly: group.dpa,
        })),
    }
  }),
})

/**
 * What owners may set directly. The areas and the picture arrive in another form than they are
 * stored in, so PATCH handles them apart.
 */
const CHANGEABLE = [
  'nameshort',
  'namedisplay',
  'tagline',
  'region',
  'description',
  'settings',
  'lat',
  'lng',
  'altlat',
  'altlng',
  'postvisibility',
  'onmap',
  'publish',
  'onhere',
  'ontn',
  'onlovejunk',
  'mentored',
  'showjoin',
  'founded',
]

resource('/group', {
  GET: open((call) => ({ group: whole(call) })),

  PATCH: (call) => {
    const { me, fields } = call
    const group = groups.get(call.number('id')) ?? refuse('No such group')
    // A moderator is enough for this, so it comes before the check for owners. It returns at once,
    // and any other fields in the request are ignored.
    if (call.has('affiliationconfirmed')) {
      mustModerate(me, group.id)
      Object.assign(group, { affiliationconfirmed: now(), affiliationconfirmedby: me.id })
      return
    }
    mustOwn(me, group.id)
    Object.assign(group, call.pick(...CHANGEABLE))
    // An area sent without a text becomes null, while one left out of the request stays as it is.
    if ('polyofficial' in fields) group.cga = call.optionalText('polyofficial') ?? null
    if ('poly' in fields) group.dpa = call.optionalText('poly') ?? null
    // The number is the id that the image upload returned, and the path is where that upload is
    // served.
    if (call.has('profile')) group.profile = `/pictures/upload/${call.number('profile')}`
  },

  POST: (call) => {
    const { me } = call
    // Owners may do this, so it has to be settled before the check for Support that founding a
    // group needs.
    if (call.optionalText('action') === 'RemoveFacebook') {
      const group = groups.get(call.number('id')) ?? refuse('No such group')
      mustOwn(me, group.id)
      group.facebook = group.facebook?.filter(({ uid }) => uid !== call.number('uid'))
      return
    }
    mustSupport(me)
    const nameshort = call.text('nameshort')
    if (groups.find((group) => group.nameshort === nameshort)) refuse('There is a group of that name already')
    const { id } = groups.add({
      nameshort,
      namedisplay: call.text('namefull'),
      type: 'Trovana',
      lat: call.number('lat'),
      lng: call.number('lng'),
      cga: call.text('cga'),
      dpa: call.optionalText('dpa') ?? null,
      founded: now(),
      publish: 0,
      onmap: 1,
      settings: { ...USUAL_SETTINGS },
    })
    // The founder joins as Owner and so counts in both membercount and modcount from the start.
    memberships.add({
      userid: me.id,
      groupid: id,
      role: 'Owner',
      added: now(),
      ourpostingstatus: null,
      mysettings: {},
    })
    return { id }
  },
})
