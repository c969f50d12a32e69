/*
 * Mounts the form around two real inputs whose texts live in a reactive state, and submits it
 * through the method it exposes. Here submit gives true once the action is done, and false when a
 * field is invalid, another submission is running, or the action returns false or throws. Tests
 * compare that result with the messages, ticks and focus on the page.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h, reactive } from 'vue'
import { NetworkError, SupersededError } from '@/api/errors'
import { useFakeApi } from '@/testing/stores'
import { minLength, required } from '@/utils/rules'
import ValidatingForm from './ValidatingForm.vue'
import ValidatingFormInput from './ValidatingFormInput.vue'

beforeEach(() => void useFakeApi({}))

enableAutoUnmount(afterEach)
beforeEach(() => void vi.spyOn(console, 'log').mockImplementation(() => {}))

function setUp(action: () => unknown, start = {}) {
  const state = reactive({ title: '', place: '', withTitle: true, ...start })
  const field = (name: 'title' | 'place') =>
    h(ValidatingFormInput, {
      key: name,
      name,
      label: name,
      rules: [required(`No ${name}.`), minLength(3)],
      modelValue: state[name],
      'onUpdate:modelValue': (text) => (state[name] = text ?? ''),
    })
  const form = mount(ValidatingForm, {
    props: { action },
    slots: { default: () => [state.withTitle && field('title'), field('place')] },
    attachTo: document.body,
  })
  // The result can be there before the page is rendered again, so messages and ticks are looked at
  // only after the flush.
  async function submit() {
    const succeeded = await form.vm.submit()
    await flushPromises()
    return succeeded
  }
  return { state, form, submit }
}

const FILLED = { title: 'Swap', place: 'Hall' }

it('says nothing before it is submitted, then focuses the first invalid field on the page', async () => {
  const action = vi.fn()
  // The title is added after the place field but stands above it. The focus must go by the order
  // on the page, not by the order of mounting.
  const { state, form, submit } = setUp(action, { withTitle: false, place: 'H' })
  state.withTitle = true
  await flushPromises()
  expect(form.find('.invalid-feedback').exists()).toBe(false)

  expect(await submit()).toBe(false)
  // Each field shows one message: the empty title stops at its first rule, while 'H' passes that
  // one and fails the minimum of 3.
  expect(form.findAll('.invalid-feedback').map((line) => line.text())).toEqual([
    'No title.',
    'Please write at least 3 characters.',
  ])
  expect(document.activeElement).toBe(form.get('[name=title]').element)
  expect(action).not.toHaveBeenCalled()

  // A field that has left the page must no longer count, or the empty title would still block the
  // form.
  Object.assign(state, { withTitle: false, place: 'Hall' })
  expect(await submit()).toBe(true)
})

it.each([
  ['a short form', () => h('button', { class: 'btn btn-primary' }), true],
  ['one with a longer text', () => h('textarea'), false],
  ["one that does what can't be undone", () => h('button', { class: 'btn btn-danger' }), false],
])('lets Enter in a field send %s: %s', (_, other, sends) => {
  const form = mount(ValidatingForm, {
    props: { action: vi.fn() },
    slots: { default: () => [h('input'), other()] },
    attachTo: document.body,
  })
  // It has to be cancelable, as dispatchEvent returns false only if a listener could prevent the
  // event and did so.
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  // Where this is not prevented, the browser submits the form.
  expect(form.get('input').element.dispatchEvent(enter)).toBe(sends)
})

it('runs its action once however often it is submitted meanwhile', async () => {
  const action = vi.fn(() => new Promise((resolve) => setTimeout(resolve)))
  const { submit } = setUp(action, FILLED)
  // Both calls start before the action is done. The second gives false and does not share the
  // success of the first.
  expect(await Promise.all([submit(), submit()])).toEqual([true, false])
  expect(action).toHaveBeenCalledOnce()
})

it('shows no green ticks when its action has done nothing', async () => {
  // Only false means that nothing was done; an action that returns undefined, as in the last test,
  // counts as a success.
  const { form, submit } = setUp(() => false, FILLED)
  expect(await submit()).toBe(false)
  expect(form.find('.is-valid').exists()).toBe(false)
})

it('shows a failure without green ticks, until the next attempt', async () => {
  // The first error is shown with its message. The second one shows no alert and also removes the
  // old one, though submit still gives false.
  const action = vi
    .fn()
    .mockRejectedValueOnce(new NetworkError())
    .mockRejectedValueOnce(new SupersededError())
  const { form, submit } = setUp(action, FILLED)
  expect(await submit()).toBe(false)
  expect(form.get('[role=alert]').text()).toContain('Are you online?')
  expect(form.find('.is-valid').exists()).toBe(false)

  expect(await submit()).toBe(false)
  expect(form.find('[role=alert]').exists()).toBe(false)
})

it('does not complain about fields that its action has emptied', async () => {
  // The title breaks its first rule as soon as the action has emptied it, but this must not mark
  // it as invalid after a success.
  const { state, form, submit } = setUp(() => void (state.title = ''), FILLED)
  expect(await submit()).toBe(true)
  expect(form.find('.is-invalid').exists()).toBe(false)
})
