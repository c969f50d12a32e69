import { computed, ref, shallowRef } from 'vue'
import { useRouter } from 'vue-router'
import { askToSignIn } from '@/composables/showError'
import { useMe } from '@/composables/useMe'
import { useIsSeen } from '@/composables/useShown'
import { useAuthStore } from '@/store/auth'
import { useComposeStore } from '@/store/compose'
import { isRepost } from '@/store/helpers/draft'
import { isRepetition } from '@/store/helpers/posting'
import { useUserStore } from '@/store/user'
import { ownsAddress } from '@/utils/emails'
import { logFailure } from '@/utils/logFailure'
import { WIZARDS, type WizardType } from '../wizards'
import { useCorrections } from './useCorrections'

/** The last step of the wizard: checks the poster's address, posts the drafts and goes on to My Posts. */
export function useSubmission(type: WizardType) {
  const compose = useComposeStore()
  const auth = useAuthStore()
  const users = useUserStore()
  const router = useRouter()
  const { me, fetchMe } = useMe()
  const takeCorrections = useCorrections(type)

  const email = computed<string | null>({
    get: () => compose.email ?? me.value?.email ?? null,
    set: compose.setEmail,
  })
  /** Only its owner can post something again, so no other address will do. */
  const needsLogin = computed(() => !me.value && compose.getDrafts(type).some(isRepost))
  /** The address that turned out to belong to another account. */
  const takenEmail = ref<string>()
  const failure = shallowRef<unknown>()
  /** How many posts had gone out before the first try, and have not been shown yet. */
  const earlier = ref(0)
  const posted = computed(() => compose.posted.length - earlier.value)

  /** What another try can lead to while the result of the last one isn't known. */
  const warning = computed(() => {
    const drafts = compose.getUnsettled(type)
    if (!drafts.length) return ''
    if (drafts.some(({ attempt }) => attempt!.state === 'posted')) {
      return 'This is posted, but your changes are not in it yet. Trying again adds them.'
    }
    return drafts.every((draft) => isRepost(draft) || isRepetition(draft.attempt!, compose.contentOf(draft)))
      ? "The server's answer didn't arrive, so this may have been posted. Trying again won't post it twice."
      : 'Your last try may have been posted as it was then, so there may be two posts if you go on.' +
          (me.value ? '' : ' If you have an account, log in first: then we can check.')
  })

  const isSeen = useIsSeen()

  async function check() {
    const address = email.value ?? ''
    if (me.value && !ownsAddress(me.value, address)) {
      const { id } = me.value
      // If the sign-in has ended, the server would open an account for this address.
      await auth.fetchUser({ components: ['me'] })
      if (askToSignIn(undefined, id)) return false
      if (await users.emailIsInUse({ email: address })) {
        takenEmail.value = address
        return false
      }
    }
    // Somebody who has corrected their address meanwhile presses again.
    return (await takeCorrections()) && (email.value ?? '') === address
  }

  /** Resolves to whether everything was posted. */
  async function trovanaIt() {
    const sentBy = me.value?.id
    if (!failure.value) earlier.value = compose.posted.length
    takenEmail.value = failure.value = undefined
    try {
      if (!(await compose.submit({ type, check }))) return false
    } catch (error) {
      logFailure('Submit failed')(error)
      if (!askToSignIn(error, sentBy)) failure.value = error
      return false
    }
    // Posting may have joined a community, and has added to the open posts.
    if (me.value) fetchMe(['groups', 'openposts']).catch(logFailure('Memberships not refreshed'))
    // Another tab may have emptied a draft meanwhile.
    const isUnfinished = !posted.value && compose.getDrafts(type).length > 0
    if (isSeen()) await router.replace(isUnfinished ? WIZARDS[type].path : '/myposts')
    return true
  }

  return { email, needsLogin, takenEmail, failure, posted, warning, trovanaIt }
}
