import { ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { explain } from '@/api/errors'
import { useConfirm } from '@/composables/useConfirm'
import { useAuthStore } from '@/store/auth'
import { showToast } from '@/utils/toasts'

/** Signs in with the key in a mailed link. `settled` is false meanwhile, so that no page asks for a password. */
export function useLinkSignIn() {
  const auth = useAuthStore()
  const route = useRoute()
  const router = useRouter()
  const { confirm } = useConfirm()
  const settled = ref(true)

  async function signIn(u: string, k: string) {
    const { user } = auth
    const switches = user && user.id !== Number(u)
    const question = {
      title: 'Log in as somebody else?',
      message: `You're logged in as ${user?.displayname}. This link is for another account, and would log you out of yours.`,
    }
    if (switches && !(await confirm(question))) return
    auth.clearRelated()
    await auth.login({ u, k })
  }

  watch(
    () => route.query,
    async ({ u, k, ...query }) => {
      if (!u || !k) return
      settled.value = false
      try {
        await signIn(String(u), String(k))
      } catch (error) {
        showToast({ title: "That link couldn't log you in", text: explain(error), variant: 'danger' })
      }
      // Whoever logs out must not be signed in again by going back.
      await router.replace({ path: route.path, query, hash: route.hash })
      settled.value = true
    },
    { immediate: true },
  )

  return { settled }
}
