import { refAutoReset } from '@vueuse/core'
import { APP_PAGES } from '@/utils/appPages'
import { openable } from '@/utils/openable'
import { settings } from '@/utils/settings'
import { isPhone, PhoneError, platform } from './platform'

const leaving = refAutoReset(false, 1000)
/** Whether the browser's `beforeunload` comes from a step of `leave`. */
export function isExpectedLeave() {
  const expected = leaving.value
  leaving.value = false
  return expected
}

/** Takes a step that leaves the page. To the browser, that includes starting a mail or a call. */
export function leave(step: () => void) {
  leaving.value = true
  step()
}

/** Opens an address with the app that the system has for it, and leaves ours where it is. */
export async function openLink(address: string) {
  const url = openable(address)
  if (!url) throw new PhoneError("This link can't be opened.")

  if (!isPhone()) {
    if (/^http/i.test(url)) window.open(url, '_blank', 'noopener')
    else leave(() => location.assign(url))
    return
  }
  const { AppLauncher } = await import('@capacitor/app-launcher')
  const { completed } = await AppLauncher.openUrl({ url })
  if (!completed) throw new PhoneError('There is no app on this phone that opens this link.')
}

/** Opens the store's page where people rate this app. A browser has no store app, and gets the web page. */
export function openRating() {
  const pages = {
    ios: `${APP_PAGES.apple}?action=write-review`,
    android: `market://details?id=${settings.androidApp}`,
    web: APP_PAGES.android,
  }
  return openLink(pages[platform()])
}

/** Resolves only once the text is on the clipboard. */
export async function copyText(text: string) {
  const { Clipboard } = await import('@capacitor/clipboard')
  try {
    await Clipboard.write({ string: text })
  } catch (error) {
    throw new PhoneError("This couldn't be copied. Please select and copy it yourself.", { cause: error })
  }
}

interface Shared {
  /** The subject, where it goes by mail. */
  title?: string
  text?: string
  url?: string
  /** Addresses of files on the phone. */
  files?: string[]
}

export async function canShare() {
  const { Share } = await import('@capacitor/share')
  return (await Share.canShare()).value
}

/** Opens the share sheet. Resolves to false if it was cancelled. */
export async function share(what: Shared): Promise<boolean> {
  const { Share } = await import('@capacitor/share')
  if (!(await canShare())) throw new PhoneError("This browser can't share. Please copy the link.")
  try {
    await Share.share(what)
    return true
  } catch (error) {
    if (/abort|cancell?ed/i.test(String(error))) return false
    throw new PhoneError("This couldn't be shared. Please try again.", { cause: error })
  }
}
