import { onScopeDispose, ref } from 'vue'
import { useRouter } from 'vue-router'
import { useKept } from './useKept'

/**
 * A dialog's visibility, for `v-model` of its control. While the dialog is open, Back and every other route
 * change close it and leave the page as it is; only the way to a chat stays open.
 */
export function useModal() {
  const showModal = ref(false)
  useKept(showModal)

  onScopeDispose(
    useRouter().beforeEach((to) => {
      if (!showModal.value || to.path.includes('/chats')) return true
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
