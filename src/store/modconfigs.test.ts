/*
 * Runs the configurations store, together with the standard messages store, against a fake API
 * whose answers the tests control. One test lets two openings overlap, the other sends changes
 * that succeed, fail or concern another configuration, and both then look at what is open.
 */
import { expect, it, vi } from 'vitest'
import type { ModConfig } from '@/records/modconfig'
import { useModConfigsStore } from './modconfigs'
import { useStdMsgsStore } from './stdmsgs'
import { useFakeApi } from '@/testing/stores'

const config = (id: number) =>
  ({ id, name: `Config ${id}`, stdmsgs: [{ id: 10 * id, configid: id, title: 'Welcome' }] }) as ModConfig

it('shows the configuration that was opened last, whichever answer comes last', async () => {
  // Holds each request's resolve function under its configuration id, so that the test can answer
  // in an order of its own.
  const answers: Record<number, (config: ModConfig) => void> = {}
  const fetchConfig = ({ id }: { id: number }) => new Promise<ModConfig>((resolve) => (answers[id] = resolve))
  useFakeApi({ modconfigs: { fetchConfig } })
  const store = useModConfigsStore()
  const opened = [store.fetchConfig({ id: 1 }), store.fetchConfig({ id: 2 })]
  // The later opening, 2, is answered first, so the answer for 1 comes last and must not replace
  // it.
  answers[2]!(config(2))
  answers[1]!(config(1))
  await Promise.all(opened)
  expect(store.current?.id).toBe(2)
})

it('keeps the open configuration up to date with what the server accepted, and with nothing else', async () => {
  const patchConfig = vi.fn().mockResolvedValue(undefined)
  // Only the first call fails; the next one returns undefined, which counts as accepted.
  const patchStdMsg = vi.fn().mockRejectedValueOnce(new Error('Permission denied'))
  const deleteStdMsg = vi.fn().mockResolvedValue(undefined)
  const fetchConfig = vi.fn().mockResolvedValue(config(1))
  useFakeApi({ modconfigs: { fetchConfig, patchConfig, patchStdMsg, deleteStdMsg } })
  const store = useModConfigsStore()
  const stdmsgs = useStdMsgsStore()
  await store.fetchConfig({ id: 1 })

  await store.updateConfig({ id: 2, name: 'Another' })
  expect(store.current?.name).toBe('Config 1')
  await store.updateConfig({ id: 1, name: 'New' })
  expect(store.current?.name).toBe('New')

  await expect(stdmsgs.update({ id: 10, title: 'Hello' })).rejects.toThrow('Permission denied')
  expect(store.current?.stdmsgs[0]!.title).toBe('Welcome')
  await stdmsgs.update({ id: 10, title: 'Hello' })
  expect(store.current?.stdmsgs[0]!.title).toBe('Hello')
  await stdmsgs.delete({ id: 10, configid: 1 })
  expect(store.current?.stdmsgs).toEqual([])
})
