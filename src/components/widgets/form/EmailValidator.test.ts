/*
 * Mounts the field under a parent that holds the address and its validity in one reactive object,
 * so that what the field emits comes back to it as props. The domain look-up is a mock that finds
 * nothing unless a test says otherwise. Tests type into the input and then compare the parent's
 * object or the shown text.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h, reactive } from 'vue'
import { provideApi, type Api } from '@/api'
import { useFakeApi } from '@/testing/stores'
import EmailValidator from './EmailValidator.vue'

const suggest = vi.fn()
const api = { domain: { suggest } } as unknown as Api

enableAutoUnmount(afterEach)

beforeEach(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  // A reset also drops the implementation that a test has set, such as a rejection, which would
  // otherwise reach the next test.
  suggest.mockReset().mockResolvedValue([])
})

function setUp(address: string | null = null) {
  const form = reactive({ email: address, valid: false })
  // The form is spread within the render function, so a change of either value renders the field
  // again with it.
  const parent = () =>
    h(EmailValidator, {
      ...form,
      'onUpdate:email': (email: string | null) => (form.email = email),
      'onUpdate:valid': (valid: boolean) => (form.valid = valid),
    })
  const entry = mount(parent, {
    global: { plugins: [useFakeApi(api), { install: (app) => void provideApi(app, api) }] },
    attachTo: document.body,
  })
  const input = entry.get('input')
  return {
    form,
    entry,
    input,
    async type(text: string) {
      input.element.focus()
      await input.setValue(text)
    },
  }
}

// Nothing is typed or awaited here: the validity must have reached the parent by the end of
// mounting.
it.each([
  [null, false],
  ['jo', false],
  ['jo@example', false],
  ['Jo@Example.com', true],
])('judges %s at once', (email, valid) => {
  expect(setUp(email).form.valid).toBe(valid)
})

it('judges a good address although the domain check fails', async () => {
  suggest.mockRejectedValue(new Error('offline'))
  const { form, type } = setUp()
  // The spaces around the address must be gone in what the parent gets.
  await type(' jo@example.com ')
  await flushPromises()
  expect(form).toEqual({ email: 'jo@example.com', valid: true })
})

it('says what is wrong only when somebody has left the field', async () => {
  const { entry, input, type } = setUp()
  await type('jo@')
  expect(entry.text()).not.toContain('valid email')
  input.element.blur()
  await flushPromises()
  expect(entry.text()).toContain('Please enter a valid email address.')
  expect(input.attributes('aria-invalid')).toBe('true')
})

it('hints at the domain of the newest address, not of an earlier one', async () => {
  const answers: ((domains: string[]) => void)[] = []
  suggest.mockImplementation(() => new Promise((resolve) => answers.push(resolve)))
  const { entry, type } = setUp()
  await type('jo@sandbox.ts')
  await type('jo@sandbox.tset')
  // The answers come in reverse order: sandbox.tsx arrives last but belongs to the first address,
  // so it must not replace the newer hint.
  answers[1]!(['sandbox.test'])
  answers[0]!(['sandbox.tsx'])
  await flushPromises()
  expect(entry.text()).toContain('Did you mean sandbox.test?')
  await type('jo@')
  expect(entry.text()).not.toContain('Did you mean')
})
