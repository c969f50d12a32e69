import { watchDebounced } from '@vueuse/core'
import { ref, watch } from 'vue'
import type { Router } from 'vue-router'
import { closeTopDialog } from '@/composables/useCloseOnNavigation'
import { useMe } from '@/composables/useMe'
import { isPhone, platform, startPushes, watchApp, type Push } from '@/phone'
import { restored } from '@/store'
import { useAccountStore } from '@/store/account'
import { useAuthStore } from '@/store/auth'
import { useChatsStore } from '@/store/chats'
import { useMobileAppStore } from '@/store/mobileapp'
import { useNotificationsStore } from '@/store/notifications'
import { logFailure } from '@/utils/logFailure'
import { pathInside } from '@/utils/paths'
import { createReplies } from './replies'

const REGISTRATION_DELAY = 1000

/** Connects the app to the phone's events. Does nothing in a browser. */
export async function connectPhone(router: Router) {
  if (!isPhone()) return
  useMobileAppStore().setisiOS(platform() === 'ios')
  await restored

  const sendReply = createReplies()
  const { fetchMe } = useMe()

  function open(link: string) {
    const path = pathInside(link)
    if (path) void router.push(path)
  }

  function received({ foreground, tendrix, route, reply }: Push) {
    if (reply) return void sendReply(reply)
    // The next poll makes up for a refresh that fails.
    void Promise.allSettled([
      useNotificationsStore().count(),
      useChatsStore().checkForNew(),
      tendrix && fetchMe(['work'], true),
    ])
    // In the foreground, a push only updates the counts.
    const link = foreground ? undefined : route?.replace('/chat/', '/chats/')
    if (link && pathInside(link) !== router.currentRoute.value.path) open(link)
  }

  void watchApp({ opened: open, back: closeTopDialog })
  void startPushes({ registered: keepRegistration(), received })
  keepUpToDate(router)
}

/** The server sends pushes to the phone of whoever is signed in there. */
function keepRegistration() {
  const auth = useAuthStore()
  const account = useAccountStore()
  const mobileapp = useMobileAppStore()
  const mobilePushId = ref('')
  let accepted = ''

  async function savePushId() {
    const subscription = mobilePushId.value
    if (!auth.user || !subscription || subscription === accepted) return
    const type = mobileapp.isiOS ? 'FCMIOS' : 'FCMAndroid'
    try {
      await account.savePushes({ type, subscription })
      accepted = subscription
    } catch (error) {
      // Each refresh of the person tries again.
      console.log('Push registration not saved', error)
    }
  }

  watch(
    () => auth.user?.id,
    () => (accepted = ''),
  )
  watchDebounced([mobilePushId, () => auth.user], savePushId, { debounce: REGISTRATION_DELAY })

  return (id: string) => {
    mobilePushId.value = id
    mobileapp.setpushAccepted(id)
  }
}

/** An unsupported version opens the page that says so. */
function keepUpToDate(router: Router) {
  const mobileapp = useMobileAppStore()
  watch(
    () => mobileapp.mustUpdate,
    (must) => must && router.push('/appupdate'),
  )
  mobileapp.checkForAppUpdate().catch(logFailure('App versions unknown'))
}
