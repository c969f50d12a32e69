/*
 * Edits and removes a phone number against a fake session whose number is kept in `stored`. `save`
 * writes that variable and `fetch` reads it, so the tests can tell what the server holds from what
 * the input shows.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import type { Me } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useFakeApi } from '@/testing/stores'
import SettingsPhone from './SettingsPhone.vue'

const done = { ret: 0, status: 'Success' }
const save = vi.fn()
let stored = ''

beforeEach(() => {
  stored = ''
  // The reset takes the implementation away, so it has to be given again before each test.
  save.mockReset().mockImplementation(async ({ phone }: { phone: string }) => {
    stored = phone
    return done
  })
})

async function open(phone = '', props = {}) {
  // The fake server and the signed-in user start with the same number, so a difference later comes
  // from the test's own steps.
  stored = phone
  const fetch = async () => ({ ...done, me: { id: 1, displayname: 'Mo' }, phone: stored })
  const pinia = useFakeApi({ session: { save, fetch } as never })
  useAuthStore().setUser({ id: 1, displayname: 'Mo', phone } as Me)
  const entry = mount(SettingsPhone, { props, global: { plugins: [pinia] } })
  await flushPromises()
  return {
    entry,
    input: entry.get('input'),
    // Looked up on each call, and undefined once there is no number to remove.
    remove: () => entry.findAll('button').find((button) => button.text() === 'Remove'),
  }
}

// An empty entry is sent too, which clears the number. A refused entry must leave the old number
// in `stored` and show the message.
it.each([
  ['07700 900123', true],
  ['447700900123', true],
  ['', true],
  ['+447700900123', false],
  ['01632 960123', false],
])('an entry of "%s" is sent: %s', async (number, sent) => {
  const { entry, input } = await open('07000 000000', { autoSave: true })
  expect(save).not.toHaveBeenCalled()
  await input.setValue(number)
  await input.trigger('change')
  await flushPromises()
  expect(stored).toBe(sent ? number : '07000 000000')
  expect(entry.text().includes('Please enter a mobile number.')).toBe(!sent)
})

it('keeps a number that the server would not remove', async () => {
  const { entry, input, remove } = await open('07700 900123')
  // Collects errors that Vue catches in event handlers, so that a refusal surfacing there doesn't
  // end the test.
  entry.vm.$.appContext.config.errorHandler = vi.fn()
  // Applies to one call only. The second press reaches the usual implementation again, which
  // stores the empty number.
  save.mockResolvedValueOnce({ ret: 2, status: 'Permission denied' })
  await remove()!.trigger('click')
  await flushPromises()
  expect(input.element.value).toBe('07700 900123')

  await remove()!.trigger('click')
  await flushPromises()
  expect(input.element.value).toBe('')
  expect(remove()).toBeUndefined()
})
