import { shallowReactive } from 'vue'
import { settings } from './settings'

export interface ToastMessage {
  id: number
  title: string
  text: string
  variant: 'danger' | 'success' | 'info'
}

const SHOWN_FOR = 10_000

/** The toasts on show, the newest last. `App` draws them. */
export const toasts = shallowReactive<ToastMessage[]>([])
let last = 0

export function dismissToast(id: number) {
  const index = toasts.findIndex((toast) => toast.id === id)
  if (index >= 0) toasts.splice(index, 1)
}

export const dismissAllToasts = () => toasts.splice(0)

export function showToast(message: Omit<ToastMessage, 'id'>) {
  // Replace an identical toast and restart its timer.
  const same = toasts.find(({ text }) => text === message.text)
  if (same) dismissToast(same.id)
  const id = ++last
  toasts.push({ ...message, id })
  setTimeout(() => dismissToast(id), SHOWN_FOR)
}

export const showFailure = () =>
  showToast({
    title: 'Sorry, something went wrong',
    text: `That might be a bug, or perhaps your network connection broke. Please try again - if you continue to have problems then please take a screenshot and contact ${settings.supportEmail}`,
    variant: 'danger',
  })
