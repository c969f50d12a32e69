import { shallowReactive } from 'vue'
import { noteSaid } from './announce'
import { settings } from './settings'

export interface ToastMessage {
  id: number
  title: string
  text: string
  variant: 'danger' | 'success' | 'info'
  /** It comes without a press. Only the last is shown. */
  isNews?: boolean
  /** The name of the record whose change has failed. The toast goes when a later change of it succeeds. */
  failed?: string
  /** The page to go to. Such a toast stays until it is closed, whatever is pressed or typed meanwhile. */
  link?: string
  /** An address to load anew from the server. Such a toast stays too. */
  reload?: string
  /** Such a toast stays until this has settled. */
  until?: Promise<unknown>
  shownAt: number
}

/** Whether a toast stays longer than a few seconds. */
export const isLasting = ({ link, reload, until }: Pick<ToastMessage, 'link' | 'reload' | 'until'>) =>
  !!(link || reload || until)

const SHOWN_FOR = 10_000
const READ_AFTER = 2500

/** The toasts on show, the newest last. `App` draws them. */
export const toasts = shallowReactive<ToastMessage[]>([])
let last = 0

export function dismissToast(id: number) {
  const index = toasts.findIndex((toast) => toast.id === id)
  if (index >= 0) toasts.splice(index, 1)
}

/**
 * Dismisses those that would go by themselves, for somebody who types or presses again: an old "That was not done" would
 * seem to be about the new press. One that has just come stays.
 */
export function dismissReadToasts() {
  for (const toast of [...toasts])
    if (!isLasting(toast) && Date.now() - toast.shownAt >= READ_AFTER) dismissToast(toast.id)
}

export function dismissFailuresOf(name: string) {
  for (const { id, failed } of [...toasts]) if (failed === name) dismissToast(id)
}

export function showToast(message: Omit<ToastMessage, 'id' | 'shownAt'>) {
  noteSaid()
  // Replace an identical toast and restart its timer.
  const old = toasts.find(({ text, isNews }) => text === message.text || (isNews && message.isNews))
  if (old) dismissToast(old.id)
  const id = ++last
  toasts.push({ ...message, id, shownAt: Date.now() })
  const dismiss = () => dismissToast(id)
  if (!isLasting(message)) setTimeout(dismiss, SHOWN_FOR)
  message.until?.then(dismiss, dismiss)
}

export const FAILURE = {
  title: 'Sorry, something went wrong',
  text: `That might be a bug, or perhaps your network connection broke. Please try again - if you continue to have problems then please take a screenshot and contact ${settings.supportEmail}`,
  variant: 'danger',
} as const

/** For what can't be loaded without a connection. `reload` is an address to try later. */
export const showOffline = (reload?: string) =>
  showToast({
    title: 'You seem to be offline',
    text: 'That could not be loaded. Please try again when you are online.',
    variant: 'danger',
    reload,
  })
