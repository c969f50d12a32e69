/*
 * Fills the stores with a user and groups, mounts the select under a parent that keeps the chosen
 * id, and compares the option texts or that id. A test calls start before open, because open
 * mounts with the pinia that is active by then. The user's own groups come through the auth store,
 * at once or later by arrive, while the list of all groups comes from a mock. Selects opened one
 * after another in a test share the stores, so a remembered choice can pass between them.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { getActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { h, ref } from 'vue'
import type { Group, MyGroup, Role } from '@/records/group'
import type { Me, SystemRole } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useMiscStore } from '@/store/misc'
import { useFakeApi } from '@/testing/stores'
import GroupSelect from './GroupSelect.vue'

const group = (id: number, namedisplay: string, more: Partial<MyGroup> = {}) =>
  ({ id, namedisplay, nameshort: `g${id}`, type: 'Trovana', role: 'Moderator' as Role, ...more }) as MyGroup

/**
 * The groups differ in what the options depend on: 1 is moderated as a backup (active is 0), 3 has
 * a mere member, and 4 is of another type and not offered. Their order here is not the one
 * expected, which ignores capitals: apple comes before Banana.
 */
const mine = [
  group(1, 'Banana', { work: { pending: 3, pendingother: 1, editreview: 0 }, mysettings: { active: 0 } }),
  group(2, 'apple'),
  group(3, 'Cherry', { role: 'Member' }),
  group(4, 'Date', { type: 'Other' }),
]

const listAll = vi.fn(async () => [group(9, 'Zebra')] as Group[])

/**
 * Passing null for the groups leaves them out of the store, as if they were still loading; the
 * default only replaces undefined.
 */
function start({ groups = mine as MyGroup[] | null, systemrole = 'Moderator' as SystemRole } = {}) {
  useFakeApi({ group: { list: listAll } })
  const auth = useAuthStore()
  const arrive = (list: MyGroup[]) => auth.keepParts({ groups: list })
  auth.setUser({ id: 1, displayname: 'Mo', systemrole } as Me)
  if (groups) arrive(groups)
  return { arrive }
}

/** A screen with the control in it. */
function open(props: object, chosen: number | null = null) {
  const value = ref(chosen)
  const choose = (next: number | null) => (value.value = next)
  const wrapper = mount(
    () => h(GroupSelect, { ...props, modelValue: value.value, 'onUpdate:modelValue': choose }),
    { global: { plugins: [getActivePinia()!] } },
  )
  return { value, wrapper, texts: () => wrapper.findAll('option').map((option) => option.text()) }
}

// Where disabledExceptFor is given, only options with a listed value are expected, null being the
// first one. The counts of Banana are 3 pending, 0 editreview and 1 pendingother, and the 0 gets
// no brackets. In the last case -2 is let through, but a Moderator still isn't offered the
// systemwide option.
it.each([
  [{}, ['-- Please choose --', 'apple', 'Banana', 'Cherry']],
  [{ all: true, modonly: true }, ['-- All my communities --', 'apple', 'Banana']],
  [{ all: true, active: true, disabledExceptFor: [null] }, ['-- My active communities --']],
  [
    { work: ['pending', 'editreview', 'pendingother'], disabledExceptFor: [1] },
    ['Banana (3) - backup (1) - backup'],
  ],
  [{ systemwide: true, disabledExceptFor: [-2, 2] }, ['apple']],
])('offers for %j', (props, texts) => {
  start()
  expect(open(props).texts()).toEqual(texts)
})

it('offers the whole system and every group to those who help everywhere', async () => {
  start({ systemrole: 'Support' })
  const { texts } = open({ systemwide: true, listall: true })
  await flushPromises()
  // Zebra comes from the mocked list, which takes the place of the user's own groups.
  expect(texts()).toEqual(['-- Please choose --', '-- Systemwide --', 'Zebra'])
})

it('says that the list of all groups failed to load, keeps the choice, and tries again', async () => {
  start()
  // Only the first call fails, so the click on the button in the alert gets the list with Zebra,
  // whose id 9 is the one chosen all along.
  listAll.mockRejectedValueOnce(new Error('No connection'))
  const { value, wrapper, texts } = open({ listall: true }, 9)
  await flushPromises()
  await wrapper.get('[role=alert] button').trigger('click')
  await flushPromises()
  expect(texts()).toEqual(['-- Please choose --', 'Zebra'])
  expect(value.value).toBe(9)
  expect(wrapper.find('[role=alert]').exists()).toBe(false)
})

it('does not take a null for `active` as a backup moderator', () => {
  // Only 0 marks a backup. The text has to match a whole option, so a suffix after the count would
  // fail the test.
  start({ groups: [group(1, 'Banana', { work: { pending: 3 }, mysettings: { active: null } })] })
  expect(open({ work: ['pending'] }).texts()).toContain('Banana (3)')
})

it('shows the counts that come with those of the menu, and else reads the communities again', async () => {
  // The fake timers come before the stores and the select, so that timers started by these are
  // under the test's control.
  vi.useFakeTimers()
  const { arrive } = start()
  const auth = useAuthStore()
  const fetchUser = vi
    .spyOn(auth, 'fetchUser')
    .mockImplementation(async () => arrive([group(2, 'apple', { work: { pending: 6 } })]))
  const { texts } = open({ work: ['pending'] })
  // This brings a count for group 2, so nothing has to be read again. Banana has none in it and
  // loses its earlier 3.
  auth.keepParts({ work: { pending: 5 }, groupwork: { 2: { pending: 5 } } })
  await vi.advanceTimersByTimeAsync(3000)
  expect(texts()).toEqual(['-- Please choose --', 'apple (5)', 'Banana', 'Cherry'])
  expect(fetchUser).not.toHaveBeenCalled()

  // Only the total changes here. It doesn't tell which group the sixth belongs to, so the
  // communities must be read.
  auth.keepParts({ work: { pending: 6 } })
  await vi.advanceTimersByTimeAsync(3000)
  expect(texts()).toEqual(['-- Please choose --', 'apple (6)'])
  expect(fetchUser).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

it('keeps a choice until the groups are there, and forgets only one that is none of them', async () => {
  const { arrive } = start({ groups: null })
  const good = open({ remember: 'pending' }, 2)
  const bad = open({ remember: 'edits' }, 77)
  await flushPromises()
  // Without the groups nobody can tell that 77 is none of them, so both choices must stay.
  expect([good.value.value, bad.value.value]).toEqual([2, 77])
  expect(good.texts()).toEqual(['Loading...'])

  arrive(mine)
  await flushPromises()
  expect([good.value.value, bad.value.value]).toEqual([2, null])
})

it('remembers what somebody chose, and nothing else', async () => {
  const { arrive } = start()
  await open({ remember: 'pending' }).wrapper.find('select').setValue('2')
  // A select without a value from its parent takes the remembered 2, while a value of 1 from the
  // parent wins over it.
  expect(open({ remember: 'pending' }).value.value).toBe(2)
  expect(open({ remember: 'pending' }, 1).value.value).toBe(1)

  // Group 2 is gone now, so it is dropped whether it was remembered or given by the parent.
  arrive([mine[0]!])
  expect(open({ remember: 'pending' }).value.value).toBeNull()
  expect(open({ remember: 'pending' }, 2).value.value).toBeNull()
  // Dropping the value on the screen does not touch the memory, which still has what somebody
  // chose.
  expect(useMiscStore().get('groupselect-pending')).toBe(2)
})
