/*
 * Checks which sets of standard messages a moderator is offered, which changes to them are
 * refused, and what a copy contains. The network is restarted before each test, so the fixed ids
 * and the full list hold.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest'
import type { Api } from '../../src/api'
import { restartNetwork } from '..'
import { clientsOf, startSandbox, stopSandbox } from './testing'

beforeAll(startSandbox)
afterAll(stopSandbox)
beforeEach(() => restartNetwork(0))

const configsOf = async (api: Api) => (await api.session.fetch({ components: ['configs'] })).configs!

it('lists what a moderator may use, and says why', async () => {
  const configs = await configsOf(await clientsOf('moderator'))
  expect(configs.map(({ id, cansee }) => [id, cansee])).toEqual([
    [1, 'Created'],
    [2, 'Default'],
    [3, 'Shared'],
    [4, 'Created'],
    [5, 'Created'],
    [6, 'Shared'],
  ])
  expect(await configsOf(await clientsOf('member'))).toEqual([])
})

// Config 1 is the moderator's own, so its refusal is about its use (3), while the other two are
// about rights (2).
it.each([
  ["another's locked one is changed", 3, 'patchConfig', 2],
  ['a standard one is deleted', 2, 'deleteConfig', 2],
  ['one in use is deleted', 1, 'deleteConfig', 3],
] as const)('refuses when %s', async (_, id, method, ret) => {
  const { modconfigs } = await clientsOf('moderator')
  await expect(modconfigs[method]({ id })).rejects.toMatchObject({ response: { data: { ret } } })
})

it('copies the messages, and their order with them', async () => {
  const api = await clientsOf('moderator')
  const id = await api.modconfigs.addModConfig({ name: 'Mine', id: 1 })
  const copy = (await api.modconfigs.fetchConfig({ id }))!
  expect(copy.stdmsgs).toHaveLength(15)
  // `messageorder` is a JSON list of ids. If it named messages that the copy doesn't hold, `find`
  // would give undefined and the title would be missing.
  const first = JSON.parse(copy.messageorder!)[0]
  expect(copy.stdmsgs.find((stdmsg) => stdmsg.id === first)?.title).toBe('No selling')
})
