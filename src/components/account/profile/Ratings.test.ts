import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import type { Me, Thumb } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useFakeApi } from '@/testing/stores'
import Ratings from './Ratings.vue'

const given: Record<number, Thumb | null> = {}
const rate = vi.fn(async ({ id, rating }: { id: number; rating: Thumb | null }) => {
  given[id] = rating
})

const show = vi.fn()
const dialog = { name: 'WhyDown', methods: { show }, render: () => null }

async function open(id: number, mine: Thumb | null = null) {
  given[id] = mine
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
    global: { plugins: [pinia], stubs: { ThumbsDownModal: dialog } },
  })
  await flushPromises()
  const [up, down] = ratings.findAll('button')
  return { ratings, up, down }
}

beforeEach(() => {
  rate.mockClear()
})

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
  await flushPromises()
  expect(show).toHaveBeenCalledOnce()
  expect(rate).not.toHaveBeenCalled()
  expect(up!.attributes('aria-pressed')).toBe('true')
})

it('what was said of one member is no start for another', async () => {
  const { ratings, down } = await open(5)
  await down!.trigger('click')
  await flushPromises()
  const about = () => ratings.getComponent({ name: 'WhyDown' }).vm
  const first = about()
  await ratings.setProps({ id: 6 })
  expect(about() === first).toBe(false)
})

it('nobody rates themself', async () => {
  const { up, down } = await open(1)
  expect([up, down].map((button) => button!.attributes('disabled'))).toEqual(['', ''])
})
