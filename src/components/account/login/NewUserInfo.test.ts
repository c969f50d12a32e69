/*
 * Mounts NewUserInfo for a new member of three communities and presses its buttons for the mail
 * frequency. The fake API records the updates of memberships and the report of the choice. The
 * tests vary when the communities arrive and whether the server accepts an update.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { provideApi, type Api } from '@/api'
import type { MyGroup } from '@/records/group'
import type { Me } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { later, useFakeApi } from '@/testing/stores'
import NewUserInfo from './NewUserInfo.vue'

const update = vi.fn()
const chosen = vi.fn()
const errorHandler = vi.fn()
const group = (id: number, type: string) => ({ id, type, role: 'Member' }) as MyGroup
/**
 * The second is of another type and must get no update, so a choice leads to two calls, for groups
 * 1 and 3.
 */
const groups = [group(1, 'Trovana'), group(2, 'Other'), group(3, 'Trovana')]

beforeEach(() => {
  update.mockReset().mockResolvedValue({ ret: 0 })
  // Recording the choice fails in all tests here, so none of them can pass by relying on it.
  chosen.mockReset().mockRejectedValue(new Error('Offline'))
  vi.spyOn(console, 'log').mockImplementation(() => {})
})

const session = { me: { id: 6, displayname: 'Nia' }, groups }

/**
 * A test can pass its own fetch to hold the communities back.
 */
async function open(fetch = async () => session) {
  const api = { session: { fetch }, memberships: { update }, bandit: { chosen } } as unknown as Api
  const pinia = useFakeApi(api)
  // The user must be in the store before mounting, as the updates carry this id.
  useAuthStore().setUser({ id: 6, displayname: 'Nia' } as Me)
  const panel = mount(NewUserInfo, {
    props: { password: 'x7k2' },
    global: {
      plugins: [pinia, { install: (app) => void provideApi(app, api) }],
      config: { errorHandler },
    },
  })
  await flushPromises()
  const button = (text: string) => panel.findAll('button').find((one) => one.text() === text)!
  return { panel, button }
}

it('sets the mail frequency of all communities, even when recording the choice fails', async () => {
  const { panel, button } = await open()
  expect(panel.text()).toContain('x7k2')
  await button('Daily').trigger('click')
  await flushPromises()
  expect(chosen).toHaveBeenCalledWith({ uid: 'newuser-email-frequency', variant: 24 })
  expect(update.mock.calls).toEqual([
    [{ userid: 6, groupid: 1, emailfrequency: 24 }],
    [{ userid: 6, groupid: 3, emailfrequency: 24 }],
  ])
  expect(button('Daily').attributes('aria-pressed')).toBe('true')
})

it('waits for the communities when a choice is made before they have arrived', async () => {
  // later gives a promise together with the function that fulfils it, so the click comes first and
  // the communities after it.
  const [answer, arrive] = later<typeof session>()
  const { button } = await open(() => answer)
  await button('Never').trigger('click')
  arrive(session)
  await flushPromises()
  expect(update).toHaveBeenCalledTimes(2)
})

it('marks no choice that a community refused', async () => {
  update.mockRejectedValue(new Error('Refused'))
  const { panel, button } = await open()
  await button('Never').trigger('click')
  await flushPromises()
  // Only one call although two communities qualify: the first refusal ends the round.
  expect(update).toHaveBeenCalledOnce()
  expect(button('Never').attributes('aria-pressed')).toBe('false')
  expect(panel.text()).toContain('Something went wrong')
})
