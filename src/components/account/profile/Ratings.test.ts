/*
 * Presses the rating buttons against a fake user API whose state is the `given` record. `open`
 * puts the member's starting thumb there and the mocked `rate` overwrites it, so a later fetch
 * returns counts and a thumb that agree with the press. The tests compare the calls to `rate`, the
 * pressed state of the buttons and the dialogs in view.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { mountedDialogs } from '@/composables/dialogs'
import type { Me, Thumb } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { settle } from '@/testing/screens'
import { useFakeApi } from '@/testing/stores'
import Ratings from './Ratings.vue'

/**
 * Keeps its entries from test to test, so `open` has to set the member's thumb before it mounts
 * anything.
 */
const given: Record<number, Thumb | null> = {}
const rate = vi.fn(async ({ id, rating }: { id: number; rating: Thumb | null }) => {
  given[id] = rating
})

/**
 * A dialog can be mounted without being visible, so the mounted ones are filtered.
 */
const openDialogs = () => [...mountedDialogs.keys()].filter(({ visible }) => visible.value)

async function open(id: number, mine: Thumb | null = null) {
  given[id] = mine
  // Reads `given` when it is called, not when it is defined. After a press that takes a thumbs up
  // back, the next fetch gives Up 0 and Mine null.
  const fetch = async ({ id }: { id: number }) => ({
    id,
    displayname: 'Mel',
    info: {
      ratings: { Up: Number(given[id] === 'Up'), Down: Number(given[id] === 'Down'), Mine: given[id] },
    },
  })
  const pinia = useFakeApi({ user: { fetch, rate } as never })
  useAuthStore().setUser({ id: 1, displayname: 'Mo' } as Me)
  const ratings = mount(Ratings, {
    props: { id },
    global: { plugins: [pinia] },
  })
  await flushPromises()
  const [up, down] = ratings.findAll('button')
  return { ratings, up, down }
}

beforeEach(() => {
  // Forgets the calls but keeps the implementation, which the tests need to update `given`.
  rate.mockClear()
})

// Pressing the thumb that is already given takes it back, hence null. A new thumbs down is left to
// the next test, because it opens a dialog before anything is sent.
it.each([
  ['up', null, 'Up'],
  ['up', 'Up', null],
  ['up', 'Down', 'Up'],
  ['down', 'Down', null],
] as const)('a press of thumbs %s after %s gives %s', async (thumb, mine, rating) => {
  const buttons = await open(5, mine)
  await buttons[thumb]!.trigger('click')
  await flushPromises()
  expect(rate).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id: 5, rating }))
  expect(buttons.up!.attributes('aria-pressed')).toBe(String(rating === 'Up'))
})

it('a thumbs down waits for its reason, and an earlier thumbs up stays', async () => {
  const { up, down } = await open(5, 'Up')
  await down!.trigger('click')
  await settle()
  expect(openDialogs()).toHaveLength(1)
  expect(rate).not.toHaveBeenCalled()
  expect(up!.attributes('aria-pressed')).toBe('true')
})

it('a reason typed for one member is not offered for another', async () => {
  const { ratings, down } = await open(5)
  await down!.trigger('click')
  await settle()
  expect(openDialogs()).toHaveLength(1)
  await ratings.setProps({ id: 6 })
  expect(openDialogs()).toHaveLength(0)
})

it('nobody rates themself', async () => {
  const { up, down } = await open(1)
  expect([up, down].map((button) => button!.attributes('disabled'))).toEqual(['', ''])
})
