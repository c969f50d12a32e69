/*
 * Mounts a field with its own form and a mocked save, and plays typing, submitting and changes
 * from outside against each other. The value prop is the stored text; tests change it by hand,
 * because the mock stores nothing. Where something must happen during a save, later supplies a
 * promise together with the function that settles it.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { later, useFakeApi } from '@/testing/stores'
import SavedInput from './SavedInput.vue'

beforeEach(() => void useFakeApi({}))

function setUp(props: { value: string | number; type?: 'number'; disabled?: boolean }) {
  const save = vi.fn().mockResolvedValue(undefined)
  const field = mount(SavedInput, { props: { label: 'Reposts', save, ...props } })
  const input = field.get('input')
  async function enter(text: string) {
    await input.setValue(text)
    await field.get('form').trigger('submit')
    await flushPromises()
  }
  return { save, field, input, enter }
}

it('saves a number as a number, and an empty field not as 0', async () => {
  const { save, field, enter } = setUp({ value: 3, type: 'number' })
  await enter('')
  expect(field.text()).toContain('Please enter a number.')
  await enter('0')
  // One call in all: the empty text never reached save, and '0' arrived as the number 0.
  expect(save.mock.calls).toEqual([[0]])
})

it('follows the stored value, except while somebody has typed another', async () => {
  const { field, input, enter } = setUp({ value: 'one' })
  await field.setProps({ value: 'two' })
  expect(input.element.value).toBe('two')

  await input.setValue('mine')
  await field.setProps({ value: 'three' })
  expect(input.element.value).toBe('mine')

  // Once the stored value has caught up with the saved text, the field shows it without the
  // spaces.
  await enter(' mine ')
  await field.setProps({ value: 'mine' })
  expect(input.element.value).toBe('mine')
})

it('keeps the old text when it is typed again while another is saved, and saves it', async () => {
  const { save, field, input, enter } = setUp({ value: 'old' })
  const [saving, finish] = later<undefined>()
  save.mockReturnValueOnce(saving)
  await enter('slip')
  // The first save is still running, so this one has to wait. The text equals the value prop at
  // this moment, yet it must not pass for unchanged, as 'slip' is about to be stored.
  await enter('old')
  await field.setProps({ value: 'slip' })
  finish(undefined)
  await flushPromises()
  expect(input.element.value).toBe('old')
  expect(save.mock.calls).toEqual([['slip'], ['old']])
})

it('sends nothing that was typed after the last press', async () => {
  const { save, input, enter } = setUp({ value: 'old' })
  const [saving, finish] = later<undefined>()
  save.mockReturnValueOnce(saving)
  await enter('new')
  // Submitting the same text again during its save must not lead to a second call. The text typed
  // next is not submitted at all, so it must not be sent either.
  await enter('new')
  await input.setValue('newer, but not')
  finish(undefined)
  await flushPromises()
  expect(save.mock.calls).toEqual([['new']])
})

it("keeps what could not be saved when a colleague's text comes", async () => {
  const { save, field, input, enter } = setUp({ value: 'old' })
  // The record is read again before the failure is told.
  save.mockImplementationOnce(async () => {
    await field.setProps({ value: 'theirs' })
    throw new Error('Offline')
  })
  await enter('mine')
  expect(input.element.value).toBe('mine')
  // A further change from outside must not replace the unsaved text either, even after the failure
  // is over.
  await field.setProps({ value: 'others' })
  expect(input.element.value).toBe('mine')
})
