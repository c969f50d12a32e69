/*
 * Drives the mounted field with fake timers and an axios adapter that leaves each request open, so
 * that a test decides when and in what order answers arrive. Typing goes through the helper of
 * setUp, which waits out the debounce; a request that follows is appended to a shared array. A
 * test then settles it by its index and looks at the rows, the text or the emitted events. The
 * array and the adapter are renewed before each test.
 */
import { enableAutoUnmount, mount } from '@vue/test-utils'
import axios, { type InternalAxiosRequestConfig } from 'axios'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import Autocomplete from './Autocomplete.vue'

interface Request {
  query: string
  cut: () => boolean
  answer: (...names: string[]) => Promise<void>
  fail: () => Promise<void>
}

let requests: Request[]

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  requests = []
  // Nothing settles here by itself: the promise stays pending until a test calls answer or fail,
  // or until the component aborts the signal.
  axios.defaults.adapter = (config: InternalAxiosRequestConfig) =>
    new Promise((resolve, reject) => {
      config.signal?.addEventListener?.('abort', () => reject(new axios.CanceledError()))
      // Advancing by 0 ms lets the pending promise callbacks run, so that a test which awaits this
      // sees the field after the answer.
      const settled = () => vi.advanceTimersByTimeAsync(0).then(() => {})
      requests.push({
        query: config.url!.split('?')[1]!,
        cut: () => !!config.signal?.aborted,
        answer(...names) {
          // The ids are the positions in the call, so a third name comes back as id 2 in the
          // select event.
          const data = { places: names.map((name, id) => ({ id, name })) }
          resolve({ data, status: 200, statusText: '', headers: {}, config })
          return settled()
        },
        fail() {
          reject(new axios.AxiosError('Network Error', 'ERR_NETWORK'))
          return settled()
        },
      })
    })
})
afterEach(() => vi.useRealTimers())
enableAutoUnmount(afterEach)

/**
 * The given props are spread last and replace the defaults. The texts and waits below rely on a
 * minimum of 3 characters and a debounce of 200 ms.
 */
function setUp(more = {}) {
  const field = mount(Autocomplete, {
    props: {
      url: '/places',
      min: 3,
      debounce: 200,
      restrict: true,
      process: (answer: { places: { id: number; name: string }[] }) => answer.places,
      ...more,
    },
    attachTo: document.body,
  })
  const input = field.get('input')
  return {
    input,
    events: (name: string) => field.emitted(name),
    rows: () => field.findAll('[role=option]').map((row) => row.text()),
    field,
    async type(text: string) {
      input.element.focus()
      await input.setValue(text)
      // As long as the debounce, so the request is already in the array when this returns, if the
      // text is long enough for one.
      await vi.advanceTimersByTimeAsync(200)
    },
    async press(key: string) {
      await input.trigger('keydown', { key })
      await vi.advanceTimersByTimeAsync(0)
    },
  }
}

it('asks once somebody stops typing, and not for short texts', async () => {
  const { input, type } = setUp()
  await type('SB')
  expect(requests).toHaveLength(0)
  // The clock stands still between these, so only the last text is asked for. Its space arrives
  // encoded as %20.
  for (const text of ['SB1', 'SB1 ', 'SB1 1']) await input.setValue(text)
  await vi.advanceTimersByTimeAsync(200)
  expect(requests.map(({ query }) => query)).toEqual(['q=SB1%201'])
})

it('drops a late answer', async () => {
  const { type, rows } = setUp()
  await type('SB1')
  await type('SB5')
  // The abort has already rejected the first promise, so the answer given to it below can't settle
  // it again.
  expect(requests[0]!.cut()).toBe(true)
  await requests[1]!.answer('SB5 5EE', 'SB5 6FF')
  await requests[0]!.answer('SB1 1AA', 'SB1 2BB')
  expect(rows()).toEqual(['SB5 5EE', 'SB5 6FF'])
})

it('chooses the only entry when it is what was typed', async () => {
  const { type, input, events } = setUp()
  // Small letters and the missing space don't matter: this still counts as SB1 1AA, and the field
  // takes over the spelling of the entry.
  await type('sb11aa')
  await requests[0]!.answer('SB1 1AA')
  expect(input.element.value).toBe('SB1 1AA')
  expect(events('select')).toEqual([[{ id: 0, name: 'SB1 1AA' }]])
})

it('works with the arrow keys and Enter, and wraps at the ends', async () => {
  const { type, press, events, input } = setUp()
  await type('SB1')
  await requests[0]!.answer('SB1 1AA', 'SB1 2BB', 'SB1 3CC')
  // One ArrowUp right after the answer lands on the last of the three rows, the one with id 2.
  await press('ArrowUp')
  const active = document.getElementById(input.attributes('aria-activedescendant')!)
  expect(active?.textContent).toBe('SB1 3CC')
  await press('Enter')
  expect(events('select')).toEqual([[{ id: 2, name: 'SB1 3CC' }]])
})

it('delays Enter until the list matches the text', async () => {
  const { type, press, events, input } = setUp()
  await type('SB1')
  await requests[0]!.answer('SB1 1AA', 'SB1 2BB')
  // The clock is not advanced after this, so Enter comes while the list still has the rows for
  // SB1. Choosing at once would give SB1 1AA.
  await input.setValue('SB5 5')
  await press('Enter')
  expect(events('select')).toBeUndefined()
  // The second request exists although the 200 ms have not passed, because Enter doesn't wait for
  // them. Its first row is then chosen without another key.
  await requests[1]!.answer('SB5 5EE', 'SB5 5FF')
  expect(events('select')).toEqual([[{ id: 0, name: 'SB5 5EE' }]])
})

it('shows and chooses another field than the name, with a second one below it', async () => {
  const process = () => [
    { id: 1, name: 'a', town: { name: 'Ashcombe' }, county: 'Westshire' },
    { id: 2, name: 'b', town: { name: 'Ashford' } },
  ]
  const { type, press, rows, input } = setUp({ process, anchor: 'town.name', label: 'county' })
  await type('ash')
  // The answer is empty, but the process function above returns its two places whatever it is
  // given.
  await requests[0]!.answer()
  expect(rows()).toEqual(['AshcombeWestshire', 'Ashford'])
  await press('Enter')
  expect(input.element.value).toBe('Ashcombe')
})

it('closes its list with an icon, and tells of its Search button', async () => {
  const { type, field, rows, events } = setUp({ closeButton: true, searchbutton: 'yes' })
  await type('SB1')
  await requests[0]!.answer('SB1 1AA', 'SB1 2BB')
  await field.get('.close').trigger('click')
  expect(rows()).toEqual([])
  await field.get('button').trigger('click')
  expect(events('search')).toHaveLength(1)
})

it('says that nothing matches, until something else is typed', async () => {
  const { type, field, events } = setUp()
  await type('XY9')
  // An answer without names is a successful one with an empty list, unlike fail.
  await requests[0]!.answer()
  expect(field.text()).toContain("Sorry, we can't find that.")
  expect(events('invalid')).toHaveLength(1)
  // Two characters are too few for a request, so the change of the text alone must take the
  // message away.
  await type('XY')
  expect(field.text()).not.toContain('Sorry')
})

it('explains why the text is cleared when Enter finds nothing', async () => {
  const { type, press, field, input, events } = setUp()
  // Enter in an empty field is no search that failed, so it must not bring up the message.
  await type('')
  await press('Enter')
  expect(field.text()).not.toContain('Sorry')
  await type('SB')
  await press('Enter')
  expect(input.element.value).toBe('')
  // Having no choice is told as a select event with undefined. Only the last event counts here, as
  // Enter was pressed twice.
  expect(events('select')?.at(-1)).toEqual([undefined])
  expect(field.text()).toContain("Sorry, we can't find that.")
})

it('keeps the text when the service cannot be reached, and asks again on Enter', async () => {
  const { type, press, field, input } = setUp()
  await type('SB1 2')
  await requests[0]!.fail()
  expect(field.text()).toContain('Are you online?')
  // Enter sends the unchanged text again, and the first row of that answer is chosen without a
  // second press.
  await press('Enter')
  await requests[1]!.answer('SB1 2BB', 'SB1 2CC')
  expect(input.element.value).toBe('SB1 2BB')
})
