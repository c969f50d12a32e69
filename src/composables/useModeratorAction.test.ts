/*
 * Runs failing and succeeding steps through `useModeratorAction`, and reads from the shared
 * `toasts` what is reported and what a later success removes.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { APIError, ExplainedError } from '@/api/errors'
import { useFakeApi } from '@/testing/stores'
import { toasts } from '@/utils/toasts'
import { useModeratorAction } from './useModeratorAction'

beforeEach(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  useFakeApi({ session: { fetch: () => Promise.resolve({ ret: 0, status: 'Success' }) } })
  // Emptied in place, since the imported array is the one that the code under test fills.
  toasts.length = 0
})

it('names the record that a failure is about, as it was when the button was pressed', async () => {
  let name = 'OFFER: Sofa'
  const act = useModeratorAction(() => name)
  const refuse = async () => {
    // `act` has read the name before this runs, so the first toast says "OFFER: Sofa" and only the
    // second call starts with "Another post".
    name = 'Another post'
    throw new APIError(
      { path: '/message', method: 'POST' },
      { status: 200, data: { ret: 2, status: 'It cannot be approved.' } },
      'refused',
    )
  }
  expect(await act(refuse)).toBe(false)
  expect(await act(refuse, () => 'The text was saved.')).toBe(false)
  expect(toasts).toMatchObject([
    { title: 'That was not done', text: '"OFFER: Sofa": It cannot be approved.' },
    {
      title: 'That was only partly done',
      text: '"Another post": The text was saved. It cannot be approved.',
    },
  ])
})

it('no longer says that something failed once it is done', async () => {
  const [act, other] = ['OFFER: Sofa', 'OFFER: Lamp'].map((name) => useModeratorAction(() => name))
  const refuse = () => Promise.reject(new ExplainedError('The text has changed.'))
  await act!(refuse)
  await other!(refuse)
  // Only a result of `false` counts as not done, so this `undefined` clears the failure named Sofa
  // and leaves the one for Lamp.
  await act!(async () => {})
  expect(toasts.map(({ text }) => text)).toEqual(['"OFFER: Lamp": The text has changed.'])
})
