/*
 * Mounts two components that share one provided set, and follows its size as they turn busy, turn
 * idle or are unmounted.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { defineComponent, h, nextTick, ref, shallowReactive, type Ref } from 'vue'
import { CARD_PLACE, useKeepMounted } from './useKeepMounted'

it('keeps content mounted while any part of it is in use', async () => {
  const holders = shallowReactive(new Set<symbol>())
  const Worker = defineComponent({
    props: { busy: { type: Object as () => Ref<boolean>, required: true } },
    setup: (props) => (useKeepMounted(() => props.busy.value), () => null),
  })
  const [one, other] = [ref(true), ref(false)]
  const there = ref(true)
  mount(() => [there.value && h(Worker, { busy: one }), h(Worker, { busy: other })], {
    global: { provide: { [CARD_PLACE]: holders } },
  })
  expect(holders.size).toBe(1)
  // The watcher flushes synchronously, so the set has grown by the next line.
  other.value = true
  expect(holders.size).toBe(2)
  // `one` stays true, so only the disposal of its scope can bring 2 down to 1.
  there.value = false
  await nextTick()
  expect(holders.size).toBe(1)
  other.value = false
  expect(holders.size).toBe(0)
})
