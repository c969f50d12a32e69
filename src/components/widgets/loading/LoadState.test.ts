/*
 * Drives useLoad and LoadState together through a small screen whose requests stay open until a
 * test answers them. Each request adds its settling function to a list, and a test picks one by
 * its position, so answers can arrive late, out of order or as failures. The tests then read the
 * screen's text, which shows whether the data, a message or the loading state has won.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { h, reactive, ref } from 'vue'
import { APIError, NetworkError, SupersededError } from '@/api/errors'
import { useLoad, type Load } from '@/composables/useLoad'
import { useAuthStore } from '@/store/auth'
import { useFakeApi } from '@/testing/stores'
import LoadState from './LoadState.vue'

const request = { path: '/team', method: 'GET' }
/**
 * The HTTP status is 200 here, so what makes it a refusal is the answer's own ret and status; the
 * screen shows that status text and offers no retry.
 */
const refusal = new APIError(request, { status: 200, data: { ret: 3, status: 'No such team' } }, '')
const crash = new APIError(request, { status: 500 }, '')

/** A screen that lists the names of a team beside a field to type in. */
function open(first: number | undefined, cache?: Record<number, string[]>) {
  const pinia = useFakeApi({})
  const id = ref(first)
  // Request n is asked[n], counted from 0 over the whole test, whatever id it was for.
  const asked: ((outcome: string[] | null | Error) => void)[] = []
  const fetch = () =>
    new Promise<string[] | null>((resolve, reject) =>
      asked.push((outcome) => (outcome instanceof Error ? reject(outcome) : resolve(outcome))),
    )

  let load!: Load<string[]>
  const setup = () => {
    // An id of 1 and one of -1 both give { id: 1 }, but as two separate objects, which tests that
    // sources are compared by content. Without an id the source is undefined and nothing is asked.
    const source = () => id.value && { id: Math.abs(id.value) }
    load = cache ? useLoad(source, fetch, { cached: () => cache[id.value!] }) : useLoad(source, fetch)
    // The input is there to show whether the content was patched or built anew.
    const content = ({ data }: { data: string[] }) => [data.join(), h('input')]
    return () => h(LoadState<string[]>, { of: load, empty: 'Nobody' }, { default: content })
  }
  const screen = mount({ setup }, { global: { plugins: [pinia] } })

  async function answer(n: number, outcome: string[] | null | Error) {
    // The flush before lets a pending change of source send its request, so that asked[n] exists;
    // the one after lets the screen show the outcome.
    await flushPromises()
    asked[n]!(outcome)
    await flushPromises()
  }
  return { screen, load, id, asked, answer }
}

it.each([
  [['Ann'], 'Ann', false],
  [[], 'Nobody', false],
  [null, "couldn't find that", false],
  [refusal, 'No such team', false],
  [crash, "this didn't load", true],
  [new NetworkError(), 'Are you online?', true],
])('shows the outcome %s as "%s"', async (outcome, text, retry) => {
  const { screen, answer } = open(1)
  expect(screen.text()).toBe('Loading...')
  await answer(0, outcome)
  expect(screen.text()).toContain(text)
  expect(screen.find('button').exists()).toBe(retry)
})

it('tries again', async () => {
  const { screen, answer } = open(1)
  await answer(0, crash)
  await screen.get('button').trigger('click')
  expect(screen.text()).toBe('Loading...')
  await answer(1, ['Ann'])
  expect(screen.text()).toBe('Ann')
})

it("asks again when it has joined a request of the last person's", async () => {
  const { screen, answer } = open(1)
  // Nobody presses anything here: the rejection alone must lead to request 1 while the screen goes
  // on loading.
  await answer(0, new SupersededError())
  expect(screen.text()).toBe('Loading...')
  await answer(1, ['Ann'])
  expect(screen.text()).toBe('Ann')
})

it('never shows the data or the failure of an earlier source', async () => {
  const { screen, id, answer } = open(1)
  await answer(0, ['One'])
  for (const next of [2, 3, 4]) {
    id.value = next
    await flushPromises()
    expect(screen.text()).toBe('Loading...')
  }
  // Requests 1, 2 and 3 belong to the ids 2, 3 and 4. The current one is answered first, so the
  // two late outcomes, data and a refusal, must both be ignored.
  await answer(3, ['Four'])
  await answer(1, ['Two'])
  await answer(2, refusal)
  expect(screen.text()).toBe('Four')
})

it('asks nothing without a source, nor for an equal one', async () => {
  const { screen, id, asked, answer } = open(undefined)
  expect([asked.length, screen.text()]).toEqual([0, ''])
  id.value = 1
  await answer(0, ['Ann'])
  id.value = -1
  await flushPromises()
  expect([asked.length, screen.text()]).toEqual([1, 'Ann'])
})

it('keeps its content through a refresh that fails, until the server says that it is gone', async () => {
  const { screen, load, answer } = open(1)
  await answer(0, ['Ann'])
  // The same element must survive the reloads, since a new one would lose what was typed in it.
  const field = screen.get('input').element
  void load.reload()
  await answer(1, crash)
  expect(screen.text()).toMatch(/Ann.*this didn't load/s)
  void load.reload()
  await answer(2, ['Bob'])
  expect(screen.text()).toBe('Bob')
  expect(screen.get('input').element).toBe(field)
  void load.reload()
  // A refusal replaces the content, whereas the crash above only added its message beside it.
  await answer(3, refusal)
  expect(screen.text()).toBe('No such team')
})

it("keeps a visitor's content over their sign-in, but shows nobody the data of somebody else", async () => {
  const { screen, answer } = open(1)
  await answer(0, ['Public'])
  useAuthStore().setUser({ id: 5, displayname: 'Ann' })
  await flushPromises()
  expect(screen.text()).toBe('Public')
  // The sign-in has sent a second request by itself, and this answers it.
  await answer(1, ['Private'])
  useAuthStore().setUser({ id: 6, displayname: 'Bob' })
  await flushPromises()
  expect(screen.text()).toBe('Loading...')
})

it('shows a cached record at once and follows it, unless the server refuses it', async () => {
  const cache = reactive<Record<number, string[]>>({ 1: ['Ann'], 2: ['Gone'] })
  const { screen, id, answer } = open(1, cache)
  // There was no answer and no flush yet, so this text can only come from the cache.
  expect(screen.text()).toBe('Ann')
  cache[1] = ['Bob']
  // The empty answer doesn't lead to "Nobody", because the cached record is what is shown.
  await answer(0, [])
  expect(screen.text()).toBe('Bob')
  id.value = 2
  await answer(1, refusal)
  expect(screen.text()).toBe('No such team')
})
