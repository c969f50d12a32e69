import { createSharedComposable, useEventListener, useTimeoutFn } from '@vueuse/core'
import { shallowRef, watchEffect } from 'vue'

// On a touch screen the click follows a moment after the finger has lifted.
const CLICK_DELAY_MS = 50

const usePressing = createSharedComposable(() => {
  const pressing = shallowRef(false)
  const release = useTimeoutFn(() => (pressing.value = false), CLICK_DELAY_MS, { immediate: false })

  function press() {
    release.stop()
    pressing.value = true
  }

  const options = { capture: true, passive: true }
  useEventListener(['pointerdown', 'mousedown'], press, options)
  // A native list or menu keeps the end of the press to itself, so a choice or a key ends it too.
  useEventListener(
    ['pointerup', 'pointercancel', 'mouseup', 'input', 'keydown'],
    () => release.start(),
    options,
  )
  return pressing
})

/** Follows a value, but not during a press: a line that appears or goes would move the button being pressed. */
export function useHeldWhilePressing<Value>(source: () => Value) {
  const pressing = usePressing()
  const held = shallowRef(source())
  watchEffect(() => {
    if (!pressing.value) held.value = source()
  })
  return held
}
