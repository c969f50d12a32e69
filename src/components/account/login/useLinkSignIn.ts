import { ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { explain, LoginError } from '@/api/errors'
import { useConfirm } from '@/composables/useConfirm'
import { useAuthStore } from '@/store/auth'
import { nameOf } from '@/utils/members'
import { showToast } from '@/utils/toasts'

/** Signs in with the key in a mailed link. `settled` is false meanwhile, so that no page asks for a password. */
export function useLinkSignIn() {
  const auth = useAuthStore()
  const route = useRoute()
  const router = useRouter()
  const { confirm } = useConfirm()
  const settled = ref(true)

  /** Anybody can send a link that signs in as them. It must not replace somebody whose sign-in has expired, either. */
  async function mayReplace({ ownerId, user, expiredUser }: typeof auth, id: number) {
    if (!ownerId || ownerId === id) return true
    const name = (user ?? expiredUser)?.displayname
    const before = `${user ? "You're" : 'You were'} logged in${name ? ` as ${name}` : ' here'}.`
    return confirm({
      title: 'Log in as somebody else?',
      message: [
        `${before} This link is for another account, and would log you out of yours.`,
        "What you've written here and haven't sent would be lost.",
      ],
    })
  }

  async function signIn(u: number, k: string) {
    const before = auth.user?.id
    if (!(await mayReplace(auth, u))) return
    auth.clearRelated()
    await auth.login({ u, k })
    if (auth.user!.id !== before) {
      const text = `You're logged in as ${nameOf(auth.user!)}.`
      showToast({ title: 'Logged in', text, variant: 'info' })
    }
  }

  watch(
    () => route.query,
    async ({ u, k, ...query }) => {
      if (!u || !k) return
      const { fullPath, path, hash } = route
      let isAnswered = true
      settled.value = false
      try {
        await signIn(Number(u), String(k))
      } catch (error) {
        isAnswered = error instanceof LoginError
        // Whoever follows such a link has an account, so the login must not offer to register a new one.
        auth.setLoggedInEver(true)
        showToast({ title: "That link couldn't log you in", text: explain(error), variant: 'danger' })
      }
      if (route.fullPath === fullPath) {
        // Whoever logs out must not be signed in again by going back.
        await router.replace({ path, query, hash })
        // But a reload tries again if the server hasn't answered.
        if (!isAnswered) history.replaceState(history.state, '', fullPath)
      }
      settled.value = true
    },
    { immediate: true },
  )

  return { settled }
}
