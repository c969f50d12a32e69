/*
 * Runs `useSaveDraft` against a small server in memory, to check what is stored and what is sent
 * again when a save breaks off. `serve` installs the fake API, keeps the one record and logs the
 * name of each change, and `edit` returns the composable's functions. Tests of failures lose the
 * answer to a chosen change, then save again, discard or read the message, and many compare the
 * log with the expected requests.
 */
import { mount } from '@vue/test-utils'
import { getActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { APIError, explain, OutcomeUnknownError } from '@/api/errors'
import { SYSTEMWIDE } from '@/components/widgets/form/groupOptions'
import type { HappeningDate, HappeningGroup, Volunteering } from '@/records/happening'
import type { Me } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useFakeApi } from '@/testing/stores'
import { dateRow } from '../dates/dateRows'
import { OPPORTUNITIES } from '../kinds'
import { draftOf } from './draft'
import { useSaveDraft } from './useSaveDraft'

const group = (id: number) => ({ id, nameshort: `G${id}`, namedisplay: `Group ${id}` })
const date = (day: number) => ({ start: `2030-06-${day}T10:00Z`, end: `2030-06-${day}T12:00Z` })

/** What a dialog does with a draft. */
function edit(original?: Volunteering) {
  let saving!: ReturnType<typeof useSaveDraft>
  // The composable runs inside a component's setup with the active pinia, so it reads the same
  // stores that a test fills. `mount` runs setup at once, so `saving` is set before the return.
  const setup = () => void (saving = useSaveDraft(OPPORTUNITIES, original))
  mount({ setup, render: () => null }, { global: { plugins: [getActivePinia()!] } })
  return saving
}

/** A server with one record, which is gone once its id is 0. It makes the change numbered `lostAnswer`, and then fails to answer. */
function serve(groupids: number[], lostAnswer = 0) {
  const record: Volunteering & { dates: HappeningDate[]; groups: HappeningGroup[] } = {
    id: 7,
    title: 'Old',
    added: '',
    pending: true,
    user: { id: 5, displayname: 'Sam' },
    dates: [],
    groups: groupids.map(group),
  }
  const changes: string[] = []
  const gone = new APIError({ path: '', method: 'GET' }, { status: 200, data: { ret: 3 } }, 'No such record')
  async function change(name: string, fields: Partial<Volunteering> = {}) {
    Object.assign(record, fields)
    // `push` returns the new length, which is the number of this change. The record is altered
    // before the error is thrown, so the server has the change although the caller can't know it.
    // A `lostAnswer` of 0 matches no change.
    if (changes.push(name) === lostAnswer) throw new OutcomeUnknownError('lost')
  }
  useFakeApi({
    session: { fetch: async () => ({ ret: 0, status: '', me: { id: 5 } as Me }) },
    volunteering: {
      async fetch() {
        if (!record.id) throw gone
        // A copy, so that later changes to the record don't leak into what a store already holds.
        return { records: [structuredClone(record)], context: undefined }
      },
      add: (texts) => change('add', texts as Partial<Volunteering>).then(() => record.id),
      del: () => change('delete'),
      save: () => change('save'),
      setPhoto: (_, id) => change('photo', { photo: { id, path: '', paththumb: '' } }),
      addGroup: (_, id) => change(`+${id}`, { groups: [group(id), ...record.groups] }),
      removeGroup: (_, id) => change(`-${id}`, { groups: record.groups.filter((one) => one.id !== id) }),
      // Adds 10 June whichever date was asked for, so tests can count the dates but not compare
      // them.
      addDate: () => change('+date', { dates: [...record.dates, { ...date(10), id: changes.length + 1 }] }),
      removeDate: (_, id) => change('-date', { dates: record.dates.filter((one) => one.id !== id) }),
    },
  })
  return { record, changes }
}

// Change 1 creates the record, 2 sets the photo, 3 adds the community, and 4 and 5 add the dates.
// The second save starts from what is stored, so it repeats none of the first three.
it.each([2, 3, 4, 5])('finishes a new record after its change number %i has failed', async (lostAnswer) => {
  const { record, changes } = serve([], lostAnswer)
  const { save } = edit()
  const photo = { id: 3, path: '', paththumb: '' }
  const draft = { ...draftOf(OPPORTUNITIES), groupid: 1, photo, dates: [date(10), date(11)].map(dateRow) }

  await expect(save(draft)).rejects.toThrow('lost')
  await save(draft)

  expect(changes.filter((name) => ['add', 'photo', '+1'].includes(name))).toEqual(['add', 'photo', '+1'])
  expect(record.dates).toHaveLength(2)
})

// If the answer to `add` is lost, no id is known, and the text depends on whether a community was
// still to be added. If change 2 is lost, the id is known and the record is partly saved.
it.each([
  [1, 1, 'without its community'],
  [1, SYSTEMWIDE, 'may have gone through'],
  [2, 1, 'only a part'],
])(
  'after change number %i of a new record for %i, says what may be stored',
  async (lostAnswer, groupid, text) => {
    serve([], lostAnswer)
    const draft = { ...draftOf(OPPORTUNITIES), groupid, dates: [dateRow(date(10))] }
    const failure = await edit().save(draft).catch(explain)
    expect(failure).toContain(text)
  },
)

// Support can list pending records without a community, so the second save finds the first one by
// its title and description, and the new location goes out as a `save`. Others can't, so they add
// it again.
it.each([
  ['Support', ['add', '+1', 'save']],
  ['User', ['add', 'add', '+1']],
] as const)('with the role %s, a new record without an answer leads to %j', async (systemrole, expected) => {
  const { changes } = serve([], 1)
  useAuthStore().setUser({ id: 5, displayname: 'Sam', systemrole } as Me)
  const { save } = edit()
  const draft = { ...draftOf(OPPORTUNITIES), title: 'Sew', groupid: 1 }
  await expect(save(draft)).rejects.toThrow()
  await save({ ...draft, location: 'The hall' })
  expect(changes).toEqual(expected)
})

// Losing change 2 leaves a known, unfinished record to delete. With 0 the save has finished, and
// with 1 there is no id to delete by.
it.each([
  [2, ['add', '+1', 'delete']],
  [0, ['add', '+1']],
  [1, ['add']],
])('takes back a new record that was given up half saved (lost answer: %i)', async (lostAnswer, expected) => {
  const { changes } = serve([], lostAnswer)
  const { save, discard } = edit()
  await save({ ...draftOf(OPPORTUNITIES), groupid: 1 }).catch(() => {})
  await discard()
  expect(changes).toEqual(expected)
})

it('leaves a half saved record that a volunteer has approved meanwhile', async () => {
  const { record, changes } = serve([], 2)
  const { save, discard } = edit()
  await save({ ...draftOf(OPPORTUNITIES), groupid: 1 }).catch(() => {})
  // `discard` fetches the record again before deleting, so it notices an approval given after the
  // failed save.
  record.pending = false
  await discard()
  expect(changes).not.toContain('delete')
})

// Only a new title together with another changed field counts as another record. The same title
// with a corrected description updates the approved one, so `add` runs once.
it.each([
  ['approved', 'another one', { title: 'Cook', location: 'The hall' }, 2],
  ['approved', 'a corrected text', { title: 'Sew', description: 'Curtains' }, 1],
  ['deleted', 'the same', {}, 2],
])('once a half saved record is %s, saves %s from its form', async (fate, _, texts, added) => {
  const { record, changes } = serve([], 2)
  useAuthStore().setUser({ id: 5 } as Me)
  const { save } = edit()
  const draft = { ...draftOf(OPPORTUNITIES), title: 'Sew', description: 'Curtans', groupid: 1 }
  await expect(save(draft)).rejects.toThrow('lost')
  if (fate === 'approved') record.pending = false
  else record.id = 0
  await save({ ...draft, ...texts })
  expect(changes.filter((name) => name === 'add')).toHaveLength(added)
})

// The new community is added before the old one is removed, so the record is not without one in
// between. Community 3 stays, because only the first of the original communities is replaced.
it.each([
  [[1], 1, []],
  [[1], 2, ['+2', '-1']],
  [[1, 3], 2, ['+2', '-1']],
  [[1], SYSTEMWIDE, ['-1']],
  [[], SYSTEMWIDE, []],
])('moves a record from %j to %i', async (groupids, groupid, expected) => {
  const { record, changes } = serve(groupids)
  await edit(record).save({ ...draftOf(OPPORTUNITIES, record), groupid })
  expect(changes).toEqual(expected)
})

it('finishes a move that stopped half way', async () => {
  const { record } = serve([1], 1)
  const { save } = edit(record)
  const draft = { ...draftOf(OPPORTUNITIES, record), groupid: 2 }
  await expect(save(draft)).rejects.toThrow('lost')
  // The server now lists 2 before 1, so the community no longer counts as changed. The old one is
  // still removed, because the first try remembered it as replaceable.
  await save(draft)
  expect(record.groups).toEqual([group(2)])
})

it("keeps a colleague's move and photo when only a text was edited", async () => {
  const { record, changes } = serve([2])
  record.photo = { id: 4, path: '', paththumb: '' }
  // The record as this person opened it, with community 1 and photo 3, while the server already
  // has community 2 and photo 4.
  const opened = { ...record, groups: [group(1)], photo: { ...record.photo, id: 3 } }
  await edit(opened).save({ ...draftOf(OPPORTUNITIES, opened), title: 'New' })
  expect(changes).toEqual(['save'])
})
