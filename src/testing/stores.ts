import { setActivePinia } from 'pinia'
import { createApp } from 'vue'
import type { Api } from '@/api'
import { createStore } from '@/store'

type Fake = { [client in keyof Api]?: Partial<Api[client]> }

/** Fresh stores with fake server clients. */
export function useFakeApi(clients: Fake) {
  const pinia = createStore(clients as Api)
  createApp({}).use(pinia)
  setActivePinia(pinia)
  return pinia
}

/** An answer that comes when the test says so. */
export function later<Answer>() {
  let answer: (value: Answer) => void = () => {}
  return [new Promise<Answer>((resolve) => (answer = resolve)), (value: Answer) => answer(value)] as const
}
