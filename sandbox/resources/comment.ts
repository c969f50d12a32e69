/*
 * Keeps the notes that volunteers write about members. They are stored with the ids of writer and
 * subject, and record puts in the writer's name when they are read. Reads, changes and deletions
 * depend on the note's group, or on support rights where there is none. The notes are also
 * registered with tellModerators, to be shown with the member they are about.
 */
import type { Comment, CommentLine } from '../../src/records/comment'
import { moderatedListOf, mustModerate, mustSupport, mustVolunteer } from '../data/groups'
import { publicRecord, tellModerators } from '../data/members'
import { ago, now, Table } from '../data/network'
import { people } from '../data/people'
import { refuse, resource, type Call } from '../server/server'

type Note = Omit<Comment, 'byuser' | 'user'> & { userid: number; byuserid: number }

/**
 * The date and the last check start out the same; more comes last, so it can replace any of the
 * defaults.
 */
const note = (id: number, userid: number, days: number, user1: string, more: Partial<Note> = {}): Note => ({
  id,
  userid,
  user1,
  groupid: 1,
  byuserid: 1,
  flag: false,
  date: ago({ days }),
  reviewed: ago({ days }),
  ...more,
})

const REMARKS = [
  'Always on time.',
  'Please ring, the bell is broken.',
  'Did not turn up twice.',
  'Runs the repair café.',
]

/**
 * For n = 5 the generated note has id 9, is about member 22, 21 days old, for group 2 and has the
 * second remark. The first three are about members 25 to 27, the rest about 21 to 24.
 */
export const notes = new Table<Note>(() => [
  note(1, 8, 200, 'Asked for money at the door.', {
    groupid: 5,
    byuserid: 3,
    flag: true,
    reviewed: ago({ days: 20 }),
    user2: 'Said sorry when we wrote.',
    user11: 'Ask Support before removing him.',
  }),
  note(2, 8, 90, 'Collects for the whole street. '.repeat(6).trim()),
  note(3, 8, 5, 'Prefers to be called in the evening.', { groupid: null, byuserid: 3 }),
  // Most are about people who don't post, so that the queues aren't full of red notes.
  ...Array.from({ length: 57 }, (_, n) =>
    note(4 + n, n < 3 ? 25 + n : 21 + (n % 4), 6 + 3 * n, REMARKS[n % REMARKS.length]!, {
      groupid: 1 + (n % 2),
    }),
  ),
])

function record({ byuserid, ...note }: Note): Comment {
  const writer = people.get(byuserid)
  return { ...note, byuser: writer && { id: writer.id, displayname: writer.displayname } }
}

const latestFirst = (a: Note, b: Note) => b.date.localeCompare(a.date)

// Notes from all groups are included, so moderators also see what other groups wrote about the
// member.
tellModerators(({ id }) => ({
  comments: notes
    .where(({ userid }) => userid === id)
    .sort(latestFirst)
    .map(record),
}))

/**
 * The texts user1 to user11 are all that POST and PUT copy from a request, so it can't set the
 * writer or move a note to another group.
 */
const LINES = Array.from({ length: 11 }, (_, n) => `user${n + 1}` as CommentLine)

/** A note for a group belongs to its moderators, any other to the support team. */
function findMine(call: Call): Note {
  const note = notes.get(call.number('id')) ?? refuse('No such note')
  if (note.groupid) mustModerate(call.me, note.groupid)
  else mustSupport(call.me)
  return note
}

resource('/comment', {
  GET: (call) => {
    const isAsked = moderatedListOf(call)
    // Notes about people who are gone are dropped before paging, so pages stay full and the lookup
    // of the person below succeeds.
    const found = notes.where(({ groupid, userid }) => isAsked(groupid) && people.get(userid))
    const { entries, context } = call.page(found.sort(latestFirst))
    const comments = entries.map((one) => {
      const person = people.get(one.userid)!
      const { email, emails, lastaccess } = person
      // The addresses and the last access are added by hand because publicRecord alone doesn't
      // provide this shape.
      return { ...record(one), user: { ...publicRecord(person, call.origin), email, emails, lastaccess } }
    })
    return { comments, context }
  },

  POST: (call) => {
    // A note without a group can be written by any volunteer, but changing or deleting it later
    // goes through findMine and takes the support team.
    const groupid = call.optionalNumber('groupid') ?? null
    if (groupid) mustModerate(call.me, groupid)
    else mustVolunteer(call.me)
    const { id: userid } = people.get(call.number('userid')) ?? refuse('No such member')
    // Taken once, so that date and reviewed are equal on a new note.
    const date = now()
    const flag = call.flag('flag')
    const added = { ...call.pick(...LINES), userid, groupid, flag, byuserid: call.me.id }
    return { id: notes.add({ ...added, date, reviewed: date }).id }
  },

  PUT: (call) => {
    // Saving counts as a fresh check: reviewed is renewed, while the date and the writer stay.
    Object.assign(findMine(call), call.pick(...LINES), { flag: call.flag('flag'), reviewed: now() })
  },

  DELETE: (call) => void notes.delete(findMine(call).id),
})
