import { logFailure } from '@/utils/logFailure'
import { setBadgeCount } from './badge'
import { platform } from './platform'

/** What somebody typed into a notification, without opening the app. */
export interface Reply {
  chatid: number
  message: string
}

/** A push in the same shape for every platform. */
export interface Push {
  foreground: boolean
  /** It is about moderation work. */
  tendrix: boolean
  route?: string
  reply?: Reply
}

/** As the push services deliver it. Their numbers and flags may be texts. */
export interface PushPayload {
  count?: number | string
  additionalData: {
    foreground?: boolean | string
    notId?: number | string
    tendrix?: number | string
    route?: string
    chatids?: string
    inlineReply?: string
  }
}

interface PushListener {
  /** The id under which the server reaches this phone. It may change while the app runs. */
  registered: (id: string) => void
  received: (push: Push) => void
}

/** Decides what a push means for the icon's badge, the notifications on show, and the app. */
export function createNotificationHandler(received: PushListener['received'], clearAll: () => void) {
  let last = ''

  return function handleNotification({ count, additionalData }: PushPayload) {
    const { notId, tendrix, route, chatids, inlineReply } = additionalData
    const foreground = String(additionalData.foreground) === 'true'
    const message = inlineReply?.trim()
    const chatid = Number(/\d+/.exec(String(chatids))?.[0])
    const reply = message && chatid ? { chatid, message } : undefined

    const badge = parseInt(String(count ?? 0)) || 0
    if (!badge) clearAll()
    void setBadgeCount(badge)

    // What arrives in the background is delivered twice.
    const delivered = `${notId} ${message}`
    const again = !foreground && Number(notId) > 0 && delivered === last
    last = delivered
    if (!again) received({ foreground, tendrix: Number(tendrix) === 1, route, reply })
  }
}

/** Registers this phone for pushes. Does nothing without a push service or the permission. */
export async function startPushes(listener: PushListener) {
  try {
    await (platform() === 'ios' ? startOnIos(listener) : startOnAndroid(listener))
  } catch (error) {
    console.log('No pushes', error)
  }
}

interface AndroidPushes {
  createChannel: (done: () => void, failed: (error: unknown) => void, channel: object) => void
  init: (options: object) => {
    on: {
      (event: 'registration', listener: (data: { registrationId: string }) => void): void
      (event: 'notification' | 'replyToChat', listener: (payload: PushPayload) => void): void
      (event: 'error', listener: (error: Error) => void): void
    }
    clearAllNotifications: () => void
  }
}

async function startOnAndroid({ registered, received }: PushListener) {
  await new Promise((resolve) => document.addEventListener('deviceready', resolve, { once: true }))
  const { PushNotification: service } = window as { PushNotification?: AndroidPushes }
  if (!service) return console.log('NO PUSH NOTIFICATION SERVICE')

  service.createChannel(() => {}, logFailure('No push channel'), {
    id: 'PushPluginChannel',
    description: 'Moderation tasks',
    importance: 3,
    vibration: false,
  })
  const pushes = service.init({
    android: { sound: true, iconColor: '#003366', icon: 'icon' },
  })
  const handleNotification = createNotificationHandler(received, () => pushes.clearAllNotifications())
  pushes.on('registration', ({ registrationId }) => registered(registrationId))
  pushes.on('notification', handleNotification)
  pushes.on('replyToChat', handleNotification)
  pushes.on('error', (error) => console.log('Push service', error.message))
}

async function startOnIos({ registered, received }: PushListener) {
  const { PushNotifications } = await import('@capacitor/push-notifications')
  const handleNotification = createNotificationHandler(
    received,
    () => void PushNotifications.removeAllDeliveredNotifications(),
  )
  await PushNotifications.addListener('registration', ({ value }) => registered(value))
  await PushNotifications.addListener('registrationError', ({ error }) => console.log('Push service', error))
  await PushNotifications.addListener('pushNotificationReceived', ({ data }) =>
    handleNotification({ count: data.aps?.badge, additionalData: { ...data, foreground: true } }),
  )
  await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification: { data } }) =>
    handleNotification({ count: data.aps?.badge, additionalData: { ...data, foreground: false } }),
  )
  const { receive } = await PushNotifications.requestPermissions()
  if (receive === 'granted') await PushNotifications.register()
}
