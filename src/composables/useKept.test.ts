/*
 * Checks that `useKept` enters one symbol per caller in the provided set, and takes it out again
 * on idling or unmounting.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { defineComponent, h, nextTick, ref, shallowReactive, type Ref } from 'vue'
import { KEEPERS, useKept } from './useKept'

it('keeps a place drawn for as long as anybody is at work in it', async () => {
  const keepers = shallowReactive(new Set<symbol>())
  const Worker = defineComponent({
    props: { busy: { type: Object as () => Ref<boolean>, required: true } },
    setup: (props) => (useKept(() => props.busy.value), () => null),
  })
  const [one, other] = [ref(true), ref(false)]
  const there = ref(true)
  mount(() => [there.value && h(Worker, { busy: one }), h(Worker, { busy: other })], {
    global: { provide: { [KEEPERS]: keepers } },
  })
  expect(keepers.size).toBe(1)
  other.value = true
  expect(keepers.size).toBe(2)
  // Unmounting waits for the next render, hence the tick. `one` is still true then, so its symbol
  // goes through `onScopeDispose`.
  there.value = false
  await nextTick()
  expect(keepers.size).toBe(1)
  other.value = false
  expect(keepers.size).toBe(0)
})
