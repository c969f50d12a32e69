import { onScopeDispose, ref, watch } from 'vue'
import { useRouter } from 'vue-router'
import { useKeepMounted } from './useKeepMounted'

// The open dialogs, the topmost last: one may ask a question on top of another.
const open: symbol[] = []

/**
 * A dialog's visibility, for `v-model` of its control. While the dialog is open, Back and every other route
 * change close it and leave the page as it is; only the way to a chat stays open.
 */
export function useModal() {
  const showModal = ref(false)
  useKeepMounted(showModal)

  const me = Symbol()
  const leave = () => {
    if (open.includes(me)) open.splice(open.indexOf(me), 1)
  }
  watch(showModal, (isOpen) => (isOpen ? open.push(me) : leave()), { flush: 'sync' })
  onScopeDispose(leave)

  onScopeDispose(
    useRouter().beforeEach((to) => {
      if (open.at(-1) !== me || to.path.includes('/chats')) return true
      showModal.value = false
      return false
    }),
  )

  return {
    showModal,
    show: () => {
      showModal.value = true
    },
    hide: () => {
      showModal.value = false
    },
  }
}
