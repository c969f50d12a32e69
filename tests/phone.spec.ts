/*
 * Plays the part of a phone around the app: pushes, the back button, typed replies, registration
 * and version checks. The phone from playPhone is put in place before the app is opened; "deliver"
 * then sends it events, and "calls" tells what the app asked of the phone. The tests compare this
 * with the address of the page and with the requests that reach the server.
 */
import { expect, signIn, test } from './helpers/app'
import { installClock } from './helpers/clock'
import { playPhone } from './helpers/phone'

test('a push opens its chat from the background, but not while the app is in use', async ({ page }) => {
  const phone = await playPhone(page)
  await signIn(page)
  // Fields given in "data" come after the default route and so replace it.
  const push = (count: number, data: object) =>
    phone.deliver('push', { count: String(count), additionalData: { route: '/chat/25', ...data } })

  const counted = page.waitForRequest('**/api/notification?*')
  await push(3, { foreground: true, notId: 1, tendrix: 1 })
  await counted
  // The count arrived as the string "3" and has to be passed on as a number.
  await expect.poll(() => phone.calls('Badge.set')).toContainEqual({ count: 3 })
  await expect(page).toHaveURL('/tendrix')

  await push(1, { foreground: false, notId: 2, route: 'https://elsewhere.test/chat/25' })
  // The default route /chat/25 has to end at the page /chats/25.
  await push(1, { foreground: false, notId: 3 })
  await expect(page).toHaveURL('/chats/25')
  await phone.deliver('backButton', { canGoBack: true })
  await expect(page).toHaveURL('/tendrix')
})

test('an answer typed into a notification reaches its chat, and the app stays where it is', async ({
  page,
}) => {
  const phone = await playPhone(page)
  await signIn(page)
  const sending = page.waitForResponse(
    (response) => response.url().endsWith('/api/chatmessages') && response.request().method() === 'POST',
  )
  // Though the app is in the background and a route is given, the reply must not open the chat.
  // The string "25" becomes the number 25, and the spaces around the text are cut off.
  await phone.deliver('push', {
    count: 1,
    additionalData: {
      actionCallback: 'replyToChat',
      foreground: false,
      notId: 4,
      route: '/chat/25',
      chatids: '25',
      inlineReply: ' Thanks for the welcome! ',
    },
  })
  const sent = await sending
  expect(sent.request().postDataJSON()).toMatchObject({ roomid: 25, message: 'Thanks for the welcome!' })
  expect(await sent.json()).toMatchObject({ ret: 0 })
  await expect(page).toHaveURL('/tendrix')
})

test("the phone's registration changes while nobody is signed in, and is sent after the sign-in", async ({
  page,
}) => {
  const sent: unknown[] = []
  page.on('request', (request) => {
    // A request that is no POST, or has no body, gives an empty object, so taking it apart can't
    // fail.
    const { notifications, pushAccepted } = (request.method() === 'POST' && request.postDataJSON()) || {}
    if (notifications) sent.push({ ...notifications.push, pushAccepted })
  })
  const phone = await playPhone(page)
  const clock = await installClock(page)
  await page.goto('/tendrix')
  await phone.deliver('push', { registrationId: 'old' })
  await phone.deliver('push', { registrationId: 'new' })
  // Time is moved on so that a sending that was merely delayed would show up before the list is
  // checked.
  await clock.skip(1500)
  await expect(page.getByLabel('Email address')).toBeVisible()
  expect(sent).toEqual([])

  await signIn(page)
  // The whole list is compared: the older registration, or a second sending, would fail.
  await expect.poll(() => sent).toEqual([{ type: 'FCMAndroid', subscription: 'new', pushAccepted: true }])
})

test('an unsupported version opens the page that says so', async ({ page }) => {
  // The route reads this object at each request, so the test can change the versions later without
  // a new route. An undefined value is answered with an empty list.
  const versions: Record<string, string | undefined> = {
    app_tx_version_android_required: '0.1.0',
    app_tx_version_android_latest: '99.1.0',
  }
  await page.route('**/api/config?*', (route) => {
    const value = versions[new URL(route.request().url()).searchParams.get('key')!]
    return route.fulfill({ json: { ret: 0, status: 'Success', values: value ? [{ value }] : [] } })
  })
  await playPhone(page)
  await signIn(page)
  await expect(page.getByText('Please update your app to version 99.1.0.')).toBeVisible()
  await expect(page).toHaveURL('/tendrix')

  // The required version is now too high for the app, so a notice no longer does. With no latest
  // version given, the page has to name the required one, 99.0.0.
  versions.app_tx_version_android_required = '99.0.0'
  versions.app_tx_version_android_latest = undefined
  await page.reload()
  await expect(page).toHaveURL('/appupdate')
  await expect(page.getByText('The latest available version is 99.0.0.')).toBeVisible()
})
