/*
 * Takes five stores through the same story: an answer is lost, and then the same or an edited
 * record is added again. An entry of `CASES` wires `send` and `read` into the fake calls of its
 * store and returns `open`, for reading the list beforehand, and `add`. The test counts the calls
 * of `send`, since a needless one would make a second record on the server.
 */
import { expect, it, vi } from 'vitest'
import { NetworkError, OutcomeUnknownError } from '@/api/errors'
import type { Me } from '@/records/user'
import { useFakeApi } from '@/testing/stores'
import { useAuthStore } from '../auth'
import { useCommentsStore } from '../comments'
import { useIsochronesStore } from '../isochrones'
import { useLocationsStore } from '../locations'
import { useModConfigsStore } from '../modconfigs'
import { useStdMsgsStore } from '../stdmsgs'

const VIEW = { swlat: 51, swlng: -1, nelat: 52, nelng: 0, areas: true }
const area = { polygon: 'POLYGON((0 51, 0 52, 1 52, 0 51))', remap: false }
const note = { userid: 5, groupid: 1, flag: false }

// Each server holds one record that resembles the new one already.
const CASES = {
  'a configuration': (send: () => Promise<number>, read: (added: object[]) => Promise<object[]>) => {
    const configs = () => read([{ name: 'New' }])
    useFakeApi({
      session: { fetch: async () => ({ configs: await configs() }) as never },
      modconfigs: { addModConfig: send },
    })
    const store = useModConfigsStore()
    return { open: store.fetch, add: (name = 'New') => store.add({ name }) }
  },
  'a standard message': (send: () => Promise<number>, read: (added: object[]) => Promise<object[]>) => {
    const fetchConfig = async () =>
      ({ id: 3, name: 'Ours', stdmsgs: await read([{ title: 'New' }]) }) as never
    useFakeApi({ modconfigs: { fetchConfig, addStdMsg: send } })
    return {
      open: () => useModConfigsStore().fetchConfig({ id: 3 }),
      add: (title = 'New') => useStdMsgsStore().add({ configid: 3, title }),
    }
  },
  'an area': (send: () => Promise<number>, read: (added: object[]) => Promise<object[]>) => {
    const fetchWithin = async () => ({ locations: await read([{ name: 'New' }]) }) as never
    useFakeApi({ location: { fetchWithin, add: send } })
    const store = useLocationsStore()
    return { open: () => store.fetch(VIEW), add: (name = 'New') => store.add({ ...area, name }) }
  },
  'a travel-time area': (send: () => Promise<number>, read: (added: object[]) => Promise<object[]>) => {
    const fetch = async () => (await read([{ nickname: 'New', location: { id: 4 } }])) as never
    useFakeApi({ isochrone: { fetch, add: send } })
    const store = useIsochronesStore()
    return {
      open: () => store.fetch(),
      add: (nickname = 'New') => store.add({ minutes: 20, locationid: 4, nickname }),
    }
  },
  'a note': (send: () => Promise<number>, read: (added: object[]) => Promise<object[]>) => {
    const fetch = async () =>
      ({ id: 5, comments: await read([{ user1: 'Late', byuser: { id: 1 } }]) }) as never
    useFakeApi({ user: { fetch }, comment: { add: send } })
    useAuthStore().user = { id: 1 } as Me
    // The list is handed to `add` with each try and stays as it was before the first, so `open`
    // has nothing to read here.
    const shown = [{ id: 1, user1: 'Late', byuser: { id: 1 } }] as never
    return {
      open: async () => {},
      add: (user1 = 'Late') => useCommentsStore().add({ ...note, user1 }, shown),
    }
  },
}

it.each(Object.entries(CASES))('makes %s once when its answer and the refresh are lost', async (_, start) => {
  vi.useFakeTimers()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  // How many records the server holds. They are alike but for their ids, 1 up to this number, so a
  // new one is told only by an id that was not listed before.
  let held = 1
  let online = true
  const send = vi.fn(async () => {
    held++
    // The refresh fails as well, so the first `add` can't find what it made and has to leave the
    // search to the next.
    online = false
    throw new OutcomeUnknownError('')
  })
  const { open, add } = start(send, async ([record]) => {
    if (!online) throw new NetworkError('')
    return Array.from({ length: held }, (_, n) => ({ ...record, id: n + 1 }))
  })
  await open()
  await expect(add()).rejects.toThrow(OutcomeUnknownError)
  online = true
  // The list now brings ids 1 and 2. Only 1 was known before the first try, so 2 is the result and
  // nothing is sent.
  await add()
  expect(send).toHaveBeenCalledOnce()
  // Another one of the same kind is meant.
  await expect(add()).rejects.toThrow(OutcomeUnknownError)
  // The search had its result and was forgotten, so this one was sent, and the server now holds 3.
  expect(send).toHaveBeenCalledTimes(2)
  // The text is edited before the next try.
  online = true
  await expect(add('Edited')).rejects.toThrow(
    expect.objectContaining({ advice: expect.stringContaining('went through after all') }),
  )
  expect(send).toHaveBeenCalledTimes(2)
  // Record 3 was found with the old text. Telling that also ended the search, so this press does
  // send.
  await expect(add('Edited')).rejects.toThrow(OutcomeUnknownError)
  expect(send).toHaveBeenCalledTimes(3)
  vi.useRealTimers()
})
