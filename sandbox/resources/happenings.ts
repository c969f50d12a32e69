/*
 * Runs two resources, community events and volunteering, from one function that takes the path,
 * work counter, table and sort key. A new record starts pending, with no groups or dates; PATCH
 * actions attach those one at a time, and a PATCH that turns `pending` off makes it live. GET
 * sends one record, the pending queue or the live list, the lists in pages with the highest key
 * first.
 */
import type { WorkCounter } from '../../src/records/work'
import { isSupport, memberListOf, moderatedListOf, moderates, mustSupport } from '../data/groups'
import {
  communityevents,
  happeningRecord,
  isOver,
  isPast,
  mayModify,
  volunteerings,
  type StoredHappening,
} from '../data/happenings'
import { now, type Table } from '../data/network'
import { uploaded } from '../data/posts'
import { deny, idKey, open, refuse, resource, type Call } from '../server/server'
import { countQueue, countWork } from '../data/work'

const FIELDS = [
  'title',
  'description',
  'location',
  'timecommitment',
  'contactname',
  'contactemail',
  'contactphone',
  'contacturl',
]

type Action = (happening: StoredHappening, call: Call) => void

const actions: Record<string, Action> = {
  // Adding a group twice has no effect.
  AddGroup: ({ groupids }, call) => {
    const groupid = call.number('groupid')
    if (!groupids.includes(groupid)) groupids.push(groupid)
  },
  RemoveGroup: (happening, call) => {
    const gone = call.number('groupid')
    happening.groupids = happening.groupids.filter((groupid) => groupid !== gone)
  },
  SetPhoto: (happening, call) => {
    happening.photo = uploaded(call.number('photoid'))
  },
  AddDate: ({ dates }, call) => {
    const [start, end] = [call.text('start'), call.text('end')]
    // Negated so that unreadable dates are refused as well: Date.parse gives NaN for them, and a
    // comparison with NaN is false. Equal times are refused too.
    if (!(Date.parse(start) < Date.parse(end))) refuse('It must end after it has started.')
    // One above the highest id held: 1 and 4 give 5, and an empty list gives 1.
    dates.push({ id: Math.max(0, ...dates.map(({ id }) => id)) + 1, start, end })
  },
  RemoveDate: (happening, call) => {
    const gone = call.number('dateid')
    happening.dates = happening.dates.filter(({ id }) => id !== gone)
  },
  Renew: (happening) => void Object.assign(happening, { renewed: now(), expired: false }),
  Expire: (happening) => void Object.assign(happening, { expired: true }),
}

type SortKey = (happening: StoredHappening) => string

const byAge: SortKey = ({ id }) => idKey(id)

/**
 * In milliseconds this has 15 digits, the width that byNextDate pads to.
 */
const FAR = Date.parse('9999-01-01')

/** What happens next has the highest key. */
function byNextDate({ id, dates }: StoredHappening) {
  // Past dates are dropped, so a repeated event moves on to its next one.
  const starts = dates.filter((date) => !isPast(date)).map(({ start }) => Date.parse(start))
  // Subtracting from FAR gives the earliest start the largest number, and the padding makes text
  // sort as numbers do. With no date to come, the number is 0 and the record goes last. The id
  // separates equal starts.
  return `${String(FAR - Math.min(FAR, ...starts)).padStart(15, '0')} ${idKey(id)}`
}

function happenings(path: string, counter: WorkCounter, table: Table<StoredHappening>, liveKey: SortKey) {
  const find = (call: Call) => table.get(call.number('id')) ?? refuse("It isn't there any more.")

  function findMine(call: Call) {
    const happening = find(call)
    // A missing record has already been refused by `find`; this denies one that exists but isn't
    // the caller's to change.
    return mayModify(happening, call) ? happening : deny()
  }

  /** One for the whole network belongs to no group; Support volunteers look after it. */
  function waiting(call: Call) {
    const isAsked = moderatedListOf(call)
    return table
      .where(({ pending }) => pending)
      .filter(({ groupids }) => (groupids.length ? groupids.some(isAsked) : isSupport(call.me)))
  }

  function live(call: Call) {
    // Records without a group are shown to everybody, and expired ones only to the member who
    // added them, who can then still renew them.
    const isAsked = memberListOf(call)
    return table
      .where((happening) => !happening.pending && !isOver(happening))
      .filter(({ groupids }) => !groupids.length || groupids.some(isAsked))
      .filter(({ expired, userid }) => !expired || userid === call.visitor?.id)
  }

  // Counts each record under its first group only, so one in groups 3 and 5 counts once, for 3.
  // One without groups yields nothing here and is counted for Support below.
  countQueue(counter, () =>
    table
      .where(({ pending }) => pending)
      .flatMap(({ groupids }) => groupids.slice(0, 1).map((groupid) => ({ groupid }))),
  )

  countWork(counter, (me) =>
    isSupport(me) ? table.where(({ pending, groupids }) => pending && !groupids.length).length : 0,
  )

  resource(path, {
    GET: open((call) => {
      const name = path.slice(1)
      if (call.has('id')) return { [name]: happeningRecord(find(call), path, call) }
      const [found, keyOf] = call.flag('pending') ? [waiting(call), byAge] : [live(call), liveKey]
      // Pages continue from a key, so sorting and paging must use the same `keyOf`.
      const { entries, context } = call.pageAfter(
        found.sort((a, b) => (keyOf(a) < keyOf(b) ? 1 : -1)),
        keyOf,
      )
      return { [`${name}s`]: entries.map((one) => happeningRecord(one, path, call)), context }
    }),

    POST: (call) => ({
      id: table.add({
        userid: call.me.id,
        groupids: [],
        dates: [],
        photo: null,
        pending: true,
        expired: false,
        ...call.pick(...FIELDS),
        title: call.text('title'),
        added: now(),
      }).id,
    }),

    PATCH: (call) => {
      const happening = findMine(call)
      // An action ends the request, so fields sent along with it aren't saved.
      if (call.has('action')) {
        return (actions[call.text('action')] ?? refuse('Unknown action'))(happening, call)
      }
      // Being allowed to edit isn't enough to publish: that takes a moderator of at least one of
      // its groups, or else Support. Edits in the same request are saved afterwards.
      if (happening.pending && call.has('pending') && !call.flag('pending')) {
        const isMine = happening.groupids.some((groupid) => moderates(call.me, groupid))
        if (!isMine) mustSupport(call.me)
        happening.pending = false
      }
      Object.assign(happening, call.pick(...FIELDS))
    },

    DELETE: (call) => void table.delete(findMine(call).id),
  })
}

// Events are ordered by their next date, volunteering by id.
happenings('/communityevent', 'pendingevents', communityevents, byNextDate)
happenings('/volunteering', 'pendingvolunteering', volunteerings, byAge)
