/*
 * Tests the postcode field together with the real Autocomplete inside it. A place is found in two
 * ways: by text, where the axios adapter passes on what the find mock gives, or by the device,
 * whose mocked position goes to findPostcodeAt. Both look-ups give the same home place by default.
 * A test that needs another result for the first text sets it before setUp, because mounting can
 * already start that look-up. What the parent would learn is read from the emitted events.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import axios from 'axios'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { provideApi, type Api } from '@/api'
import { findPosition, PhoneError } from '@/phone'
import type { Me } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useComposeStore } from '@/store/compose'
import { useFakeApi } from '@/testing/stores'
import Autocomplete from './Autocomplete.vue'
import Postcode from './Postcode.vue'

// The rest of the module stays real, so the PhoneError thrown in a test below is the actual class
// and not a mock.
vi.mock('@/phone', async (original) => ({ ...(await original<object>()), findPosition: vi.fn() }))

const place = (id: number, name: string) => ({ id, name, lat: 52, lng: -1 })
const home = place(1, 'SB1 1AA')
/** What the server finds for a text. */
const find = vi.fn()
const findPostcodeAt = vi.fn()
const api = { location: { findPostcodeAt } } as unknown as Api
let pinia: ReturnType<typeof useFakeApi>

enableAutoUnmount(afterEach)

beforeEach(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  pinia = useFakeApi(api)
  find.mockReset().mockResolvedValue([home])
  axios.defaults.adapter = async (config) => {
    // Awaiting the mock here turns its rejection into a failed request, and its null into an
    // answer whose locations are null.
    const data = { locations: await find() }
    return { data, status: 200, statusText: '', headers: {}, config }
  }
  findPostcodeAt.mockReset().mockResolvedValue(home)
})

async function setUp(props: { value?: string; noStore?: boolean } = {}) {
  const postcode = mount(Postcode, {
    props,
    global: { plugins: [pinia, { install: (app) => void provideApi(app, api) }] },
  })
  const input = postcode.get('input')
  // Lets the look-up of a first text finish, so tests begin with a settled field unless they hold
  // the answer back.
  await flushPromises()
  return {
    postcode,
    input,
    button: () => postcode.find('button'),
    // Emits from the inner component directly, which skips typing, the request and the list.
    choose: (entry?: object) => postcode.getComponent(Autocomplete).vm.$emit('select', entry),
    /** The parent's value after all emitted events. */
    told: () => ({
      selected: postcode.emitted('selected')?.map(([{ name }]) => name),
      cleared: postcode.emitted('cleared')?.length,
    }),
  }
}

it('starts from the saved place, with all that the server knows of it', async () => {
  useAuthStore().setUser({ id: 1, displayname: 'Mo', settings: { mylocation: home } } as Me)
  const { input, told } = await setUp()
  expect(input.element.value).toBe('SB1 1AA')
  expect(told()).toEqual({ selected: ['SB1 1AA'], cleared: undefined })
})

// A saved place that arrives late may fill an empty field but must not overwrite what the visitor
// has begun to type.
it.each([
  ['', 'SB1 1AA'],
  ['SB', 'SB'],
])('with %j typed, shows %j once the visitor has signed in', async (typed, shown) => {
  const { input } = await setUp()
  await input.setValue(typed)
  useAuthStore().setUser({ id: 1, displayname: 'Mo', settings: { mylocation: home } } as Me)
  await flushPromises()
  expect(input.element.value).toBe(shown)
})

it('starts empty when it is told so', async () => {
  useAuthStore().setUser({ id: 1, displayname: 'Mo', settings: { mylocation: home } } as Me)
  // An empty string counts as a given value and wins over the saved place; leaving the value out
  // would not.
  const { input, told } = await setUp({ value: '' })
  expect(input.element.value).toBe('')
  expect(told()).toEqual({ selected: undefined, cleared: undefined })
})

it('takes the choice back as soon as the text differs, whatever key did it', async () => {
  const { input, told } = await setUp({ value: 'SB1 1AA' })
  // Two changes lead to one cleared event, since after the first there is no choice left to take
  // back.
  await input.setValue('SB1 1A')
  await input.setValue('SB1 1')
  expect(told()).toEqual({ selected: ['SB1 1AA'], cleared: 1 })
})

it('drops the look-up of the first text when something else is typed meanwhile', async () => {
  let answer!: (places: object[]) => void
  // The look-up stays open until the test calls answer, which is assigned while the promise is
  // being made.
  find.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const { input, told } = await setUp({ value: 'SB1 1AA' })
  await input.setValue('SB5')
  answer([home])
  await flushPromises()
  expect(input.element.value).toBe('SB5')
  // The late answer must not select anything. The parent is told that the value is cleared
  // although no place was selected yet.
  expect(told()).toEqual({ selected: undefined, cleared: 1 })
})

it('says when the first text could not be looked up, and does so once the field is used', async () => {
  // Only the first look-up fails, so the one that the focus starts finds the home place.
  find.mockRejectedValueOnce(new Error('offline'))
  const { input, postcode, told } = await setUp({ value: 'SB1 1AA' })
  expect(postcode.text()).toContain('Are you online?')
  await input.trigger('focus')
  await flushPromises()
  expect(told()).toEqual({ selected: ['SB1 1AA'], cleared: undefined })
})

it('starts with the postcode of a post that was begun, only if it may', async () => {
  useComposeStore().postcode = home
  // Leaving noStore out keeps the begun post out of the field; only an explicit false lets its
  // postcode in.
  expect((await setUp()).told().selected).toBeUndefined()
  expect((await setUp({ noStore: false })).told().selected).toEqual(['SB1 1AA'])
})

it('emits the same choice only once', async () => {
  const { choose, told } = await setUp({ value: 'SB1 1AA' })
  // The first text has already selected this place, so choosing it again emits nothing, while the
  // other place does.
  choose(home)
  choose(place(5, 'SB5 5EE'))
  expect(told().selected).toEqual(['SB1 1AA', 'SB5 5EE'])
})

it('takes the postcode at the device', async () => {
  vi.mocked(findPosition).mockResolvedValue({ lat: 52, lng: -1 })
  const { button, input, postcode, told } = await setUp()
  await button().trigger('click')
  await flushPromises()
  expect(input.element.value).toBe('SB1 1AA')
  expect(told()).toEqual({ selected: ['SB1 1AA'], cleared: undefined })
  expect(postcode.text()).toContain("Your device thinks you're here.")
  // With a postcode chosen there is nothing left to ask the device for, so the button is gone.
  expect(button().exists()).toBe(false)
})

it.each([
  [
    'the device does not tell',
    'No way',
    () => vi.mocked(findPosition).mockRejectedValue(new PhoneError('No way')),
  ],
  [
    'no postcode is near',
    "don't know a postcode near you",
    () => findPostcodeAt.mockResolvedValue(undefined),
  ],
  [
    'the server fails',
    "couldn't find your postcode",
    () => findPostcodeAt.mockRejectedValue(new Error('500')),
  ],
])('says so when %s, and can be asked again', async (_, message, fail) => {
  // This has to come before fail, which replaces the position with a rejection in the first case.
  vi.mocked(findPosition).mockResolvedValue({ lat: 52, lng: -1 })
  fail()
  const { button, postcode, told } = await setUp()
  await button().trigger('click')
  await flushPromises()
  expect(postcode.text()).toContain(message)
  // A missing attribute means that the button can be pressed again.
  expect(button().attributes('disabled')).toBeUndefined()
  expect(told()).toEqual({ selected: undefined, cleared: undefined })
})

it('takes an empty list that came as null for a text that matches nothing', async () => {
  find.mockResolvedValue(null)
  const { input, postcode } = await setUp()
  // The look-up must end in the message for no match, not in the one for a failure, although there
  // is no list to go through.
  await input.setValue('SB9 9ZZ')
  await input.trigger('focus')
  await flushPromises()
  expect(postcode.text()).toContain("Sorry, we can't find that.")
})

it('offers to try again when the look-up fails', async () => {
  find.mockRejectedValueOnce(new Error('offline'))
  const { postcode, button, told } = await setUp({ value: home.name })
  expect(postcode.text()).toContain("Sorry, we couldn't look that up.")

  await button().trigger('click')
  await flushPromises()
  // The comparison ignores properties that are undefined, but a cleared event would give a number
  // and fail it.
  expect(told()).toEqual({ selected: [home.name] })
})
