import { whenever } from '@vueuse/core'
import type { Ref } from 'vue'

/**
 * Runs a step as soon as a child exists: the usual way to open a dialog that is only drawn when first
 * wanted. The wait ends with the screen that started it.
 */
export function waitForRef<Child>(
  child: Readonly<Ref<Child | null | undefined>>,
  step: (child: Child) => void,
) {
  whenever(child, (present) => step(present!), { immediate: true, once: true, flush: 'post' })
}
