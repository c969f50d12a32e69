/*
 * Mounts the mail settings of one community and checks what its controls show, what they pass to
 * the mocked `save`, and what happens when that is refused. `beforeEach` makes the stores and the
 * signed-in user anew, and `open` mounts the row with them. Some tests then change a store after
 * mounting and wait a tick, to see that the row follows.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import type { Me } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useMiscStore } from '@/store/misc'
import { useUserStore } from '@/store/user'
import { useFakeApi } from '@/testing/stores'
import SettingsGroup from './SettingsGroup.vue'

const save = vi.fn<(change: object) => Promise<unknown>>()
let pinia: ReturnType<typeof useFakeApi>

beforeEach(() => {
  pinia = useFakeApi({})
  useAuthStore().setUser({ id: 1, displayname: 'Mo', settings: { simple: false } } as Me)
  // Resetting also drops the lasting rejection that the test of a refused choice sets up.
  save.mockReset().mockResolvedValue(undefined)
})

function open(props = {}) {
  // The two permissions are given in different forms on purpose of coverage: 1 has to count as on,
  // just as false counts as off.
  const row = mount(SettingsGroup, {
    props: { emailfrequency: 24, eventsallowed: 1, volunteeringallowed: false, save, ...props },
    global: { plugins: [pinia] },
  })
  const select = row.get('select')
  return {
    row,
    select,
    // These are functions because switches and signs come and go as the row renders, so each call
    // has to look again.
    chosen: () => (select.element as HTMLSelectElement).selectedOptions[0]?.text,
    switches: () => row.findAll<HTMLInputElement>('[role=switch]'),
    signs: () => row.findAll('[role=img]').map((sign) => sign.attributes('aria-label')),
  }
}

it('saves each choice under its own name, frequencies as numbers, and says so', async () => {
  const { select, switches, signs } = open()
  // The value of a select is a string, so the number 0 in the next expectation shows that the row
  // converts it.
  await select.setValue('0')
  expect(save).toHaveBeenLastCalledWith({ emailfrequency: 0 })
  await flushPromises()
  expect(signs()).toEqual(['Saved'])

  await switches()[0]!.setValue(false)
  expect(save).toHaveBeenLastCalledWith({ eventsallowed: false })
  await switches()[1]!.setValue(true)
  expect(save).toHaveBeenLastCalledWith({ volunteeringallowed: true })
})

it('goes back to what the server holds when a choice is refused', async () => {
  save.mockRejectedValue(new Error('Refused'))
  const { row, switches, signs } = open()
  await switches()[0]!.setValue(false)
  await flushPromises()
  // The `eventsallowed` prop is still 1, so the switch has to return to on although the press
  // turned it off.
  expect(switches()[0]!.element.checked).toBe(true)
  expect(row.get('[role=alert]').text()).toContain('Something went wrong')
  expect(signs()).toEqual([])
})

// 4 is not among the usual frequencies, so it is shown only if the row adds an option for the
// current value. Of these rows, only 0 goes without the `.mailed` element.
it.each([
  [-1, 'Immediately', true],
  [0, 'Never', false],
  [4, 'Every 4 hours', true],
])('shows a frequency of %i as "%s"', (emailfrequency, text, marked) => {
  const { row, chosen } = open({ emailfrequency })
  expect(chosen()).toBe(text)
  expect(row.find('.mailed').exists()).toBe(marked)
})

it('offers only the usual frequencies when the current one is null', () => {
  // The text of the select includes every option, so this also covers options that aren't chosen.
  expect(open({ emailfrequency: null }).select.text()).not.toContain('null')
})

it('leaves the weekly mails out of the simple view, but not for moderators', async () => {
  useAuthStore().setUser({ id: 1, displayname: 'Mo', settings: { simple: true } } as Me)
  const { row, switches } = open()
  expect(switches()).toHaveLength(0)
  // Set after mounting and with `simple` still true, so the two switches must appear through this
  // value alone.
  useMiscStore().set({ key: 'tendrix', value: true })
  await row.vm.$nextTick()
  expect(switches()).toHaveLength(2)
})

it('shows moderators the posting status of members they have looked up', async () => {
  const { row } = open({ groupid: 7, userid: 5, moderation: 'DEFAULT' })
  expect(row.text()).not.toContain('Moderation status')
  // The id has to equal the `groupid` prop, and the list below is keyed by the `userid` prop.
  // Until both are in the store, the row has no status to show.
  const memberof = [{ id: 7, ourpostingstatus: 'DEFAULT' }]
  useUserStore().list = { 5: { id: 5, displayname: 'Mel', memberof } as never }
  await row.vm.$nextTick()
  expect(row.text()).toContain('Moderation status')
})
