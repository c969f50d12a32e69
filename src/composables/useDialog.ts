import { reactive, shallowRef } from 'vue'
import { waitForRef } from './waitForRef'

/**
 * A dialog that is drawn, and its code loaded, when somebody first wants it:
 * `<SomeModal v-if="dialog.wanted" :ref="dialog.hold" />` and `dialog.show()`.
 */
export function useDialog() {
  const modal = shallowRef<{ show: () => void } | null>()
  const wanted = shallowRef(false)

  return reactive({
    wanted,
    hold(instance: unknown) {
      modal.value = instance as typeof modal.value
    },
    show() {
      wanted.value = true
      waitForRef(modal, (dialog) => dialog.show())
    },
  })
}
