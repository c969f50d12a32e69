/*
 * Stores announcements for the members of a group and takes them from draft to approval. Requests
 * that touch a stored one go through find, which checks the caller's rights, and mostly through
 * findFree, which also wants it pending and not held by somebody else. One written without a group
 * is kept as a parent, with a pending copy for each published group to approve by itself. Those
 * still pending are reported to the work counts.
 */
import type { Admin } from '../../src/records/admin'
import { groups, moderatedListOf, mustModerate, mustSupport } from '../data/groups'
import { ago, now, Table } from '../data/network'
import { deny, refuse, resource, type Call } from '../server/server'
import { countQueue } from '../data/work'

const SWAP_DAY =
  'Hello everybody,\n\nour next swap day is on Saturday at the library. Bring what you no longer need.'

export const admins = new Table<Admin>(() => [
  {
    id: 1,
    groupid: 1,
    subject: 'Swap day at the library',
    text: SWAP_DAY,
    pending: true,
    ctatext: 'Tell us that you come',
    ctalink: 'https://swapday.example.test/',
    created: ago({ hours: 4 }),
    createdby: { id: 1, displayname: 'Morwenna Ash' },
  },
  {
    id: 2,
    groupid: 1,
    subject: 'New collection point',
    text: 'The old one has closed.',
    pending: true,
    created: ago({ days: 1 }),
    createdby: { id: 2, displayname: 'Bashir Reed' },
    heldby: 2,
    heldat: ago({ hours: 20 }),
  },
  {
    id: 3,
    groupid: 2,
    subject: 'Passing on school uniforms',
    pending: true,
    parentid: 90,
    text: 'It is the time of the year for school uniforms.',
    created: ago({ days: 2 }),
  },
  {
    id: 4,
    groupid: 1,
    subject: 'Thank you for 10,000 gifts',
    text: 'What a year!',
    pending: false,
    created: ago({ days: 3 }),
    createdby: { id: 1, displayname: 'Morwenna Ash' },
    complete: null,
  },
  {
    id: 5,
    groupid: 1,
    subject: 'Passing on garden tools',
    text: 'Spring is near.',
    pending: false,
    created: ago({ days: 60 }),
    complete: ago({ days: 59 }),
    parentid: 80,
  },
])

// The test on groupid drops announcements without a group, which is what makes groupid! hold in
// the next step.
countQueue('pendingadmins', () =>
  admins
    .where(({ pending, groupid }) => pending && groupid)
    .map(({ groupid, heldby }) => ({ groupid: groupid!, heldby })),
)

function find(call: Call): Admin {
  const admin = admins.get(call.number('id')) ?? refuse('No such ADMIN')
  // The rights follow from the stored group and not from the request, so a caller can't choose
  // which check applies.
  if (admin.groupid) mustModerate(call.me, admin.groupid)
  else mustSupport(call.me)
  return admin
}

function findFree(call: Call): Admin {
  const admin = find(call)
  if (!admin.pending) refuse('This has been approved already')
  // The holder passes, others are denied. Number 2 is held by member 2, so member 2 may edit it
  // while member 1 must release it first.
  return admin.heldby && admin.heldby !== call.me.id ? deny() : admin
}

/**
 * PATCH copies these fields and no others, so a request can't move an announcement to another
 * group or change who holds it.
 */
const TEXTS = ['subject', 'text', 'ctatext', 'ctalink']

resource('/admin', {
  GET: (call) => {
    const isAsked = moderatedListOf(call)
    return {
      admins: admins
        .where(({ groupid }) => isAsked(groupid))
        .sort((a, b) => b.created.localeCompare(a.created)),
    }
  },

  POST: (call) => {
    // With an action the request is about a stored announcement, without one it writes a new one.
    if (call.has('action')) {
      const action = call.text('action')
      if (action === 'Hold') Object.assign(findFree(call), { heldby: call.me.id, heldat: now() })
      else if (action === 'Release') Object.assign(find(call), { heldby: null, heldat: null })
      else refuse('Unknown action')
      return
    }
    const groupid = call.optionalNumber('groupid')
    if (groupid) mustModerate(call.me, groupid)
    else mustSupport(call.me)
    const { id, displayname } = call.me
    const written = {
      subject: call.text('subject'),
      text: call.text('text'),
      ctatext: call.optionalText('ctatext'),
      ctalink: call.optionalText('ctalink'),
      created: now(),
      createdby: { id, displayname },
      pending: true,
    }
    if (groupid) return { id: admins.add({ ...written, groupid }).id }

    // The parent comes first because the copies need its id. It is not pending, so findFree
    // refuses it and the work count leaves it out.
    const suggested = admins.add({ ...written, groupid: null, pending: false })
    for (const group of groups.where(({ type, publish }) => type === 'Trovana' && publish)) {
      admins.add({ ...written, groupid: group.id, parentid: suggested.id })
    }
    // The caller gets the parent's id; the copies are found through their parentid.
    return { id: suggested.id }
  },

  PATCH: (call) => {
    const admin = findFree(call)
    Object.assign(admin, call.pick(...TEXTS))
    // Texts and approval can come in one request. Once pending is false, findFree refuses further
    // edits, holds and deletion.
    if (call.has('pending')) admin.pending = call.flag('pending')
  },

  DELETE: (call) => void admins.delete(findFree(call).id),
})
