/*
 * Stores alerts to the volunteers of one group or of all, and works out how many have answered.
 * Support lists and sends them, while the POST that records an answer is open to visitors. The
 * sandbox prints the mail to the console instead of sending it. The figures are computed at each
 * read from the present memberships, so they shift when volunteers come or go.
 */
import type { Alert, AlertStats } from '../../src/records/alert'
import { groups, memberships, mustSupport } from '../data/groups'
import { ago, now, Table } from '../data/network'
import { people } from '../data/people'
import { open, refuse, resource } from '../server/server'

interface SentAlert extends Omit<Alert, 'group' | 'stats'> {
  /** None when it went to all groups. */
  groupid: number | null
  /**
   * Whether the figures count a mail to each address of a volunteer or just one per person.
   */
  tryhard: boolean
  /** The volunteers who have answered. */
  reached: number[]
}

const alerts = new Table<SentAlert>(() => [
  {
    id: 1,
    groupid: null,
    subject: 'The server moves on Sunday',
    tryhard: false,
    reached: [1],
    created: ago({ days: 12 }),
    complete: ago({ days: 11 }),
    text: 'From 6 to 8 in the morning Trovana will be away. Please finish your work before.',
    html: '<p>From <b>6 to 8</b> in the morning Trovana will be away.</p><p>Please finish your work before.</p>',
  },
  {
    id: 2,
    groupid: 2,
    subject: 'Could you look after Coldwater?',
    tryhard: true,
    reached: [],
    created: ago({ days: 4 }),
    complete: ago({ days: 4 }),
    text: 'Your neighbours have lost their volunteer.',
  },
  {
    id: 3,
    groupid: null,
    subject: 'Yearly meeting',
    tryhard: false,
    reached: [],
    created: ago({ minutes: 20 }),
    complete: null,
    text: 'The agenda is in the forum.',
  },
])

/**
 * The fields taken out here are the sandbox's own and must not reach the answer; the group goes
 * out as its id and short name.
 */
function record({ groupid, tryhard, reached, ...alert }: SentAlert): Alert {
  const group = groups.get(groupid ?? undefined)
  return { ...alert, group: group && { id: group.id, nameshort: group.nameshort } }
}

function statsOf({ groupid, tryhard, reached }: SentAlert): AlertStats {
  // These are memberships and not people: a volunteer in two groups appears twice. Memberships
  // without a person are dropped, which the lookup of the emails below relies on.
  const written = memberships.where(
    (one) => one.role !== 'Member' && (!groupid || one.groupid === groupid) && people.get(one.userid),
  )
  // Somebody who volunteers in groups 1 and 2 is one person in the totals but counts in the
  // figures of both groups.
  const mods = [...new Set(written.map(({ userid }) => userid))]
  const answered = mods.filter((id) => reached.includes(id)).length
  // For two volunteers with three addresses and none, tryhard gives 3 mails and otherwise there
  // are 2.
  const addresses = (id: number) => (tryhard ? (people.get(id)!.emails?.length ?? 0) : 1)
  return {
    sent: { mods: mods.length, modemails: mods.reduce((sum, id) => sum + addresses(id), 0) },
    responses: {
      mods: { reached: answered, none: mods.length - answered },
      groups: [...new Set(written.map((one) => one.groupid))].map((id) => {
        const count = written.filter((one) => one.groupid === id && reached.includes(one.userid)).length
        // Two answers in a group give Reached with 2. Without an answer the count is 1, which
        // stands for the group and not for its silent volunteers.
        return { summary: [count ? { rsp: 'Reached', count } : { rsp: 'None', count: 1 }] }
      }),
    },
  }
}

resource('/alert', {
  GET: (call) => {
    mustSupport(call.me)
    if (!call.has('id')) return { alerts: alerts.all().reverse().map(record) }
    const alert = alerts.get(call.number('id')) ?? refuse('No such alert')
    return { alert: { ...record(alert), stats: statsOf(alert) } }
  },

  PUT: (call) => {
    mustSupport(call.me)
    // The raw field is compared first, because this word stands where a group's number is expected
    // otherwise.
    const everywhere = call.fields.groupid === 'AllTrovana'
    const group = everywhere ? undefined : (groups.get(call.number('groupid')) ?? refuse('No such group'))
    console.log(`Mail from ${call.text('from')}@sandbox.test: ${call.text('subject')}`)
    // Nothing is queued here, so an alert is complete as soon as it is stored.
    const { id } = alerts.add({
      groupid: group?.id ?? null,
      subject: call.text('subject'),
      text: call.text('text'),
      html: call.optionalText('html'),
      tryhard: call.flag('tryhard'),
      reached: [],
      created: now(),
      complete: now(),
    })
    // The link needs the id, so it is printed after the alert has been added.
    if (call.flag('askclick')) console.log(`Link in the mail: ${call.origin}/alert/viewed/${id}`)
    return { id }
  },

  POST: open((call) => {
    const alert = alerts.get(call.number('id')) ?? refuse('No such alert')
    // A visitor who isn't signed in leaves no trace. Answering twice adds the id twice, but
    // statsOf only asks whether it is included, so the person still counts once.
    if (call.visitor) alert.reached.push(call.visitor.id)
  }),
})
