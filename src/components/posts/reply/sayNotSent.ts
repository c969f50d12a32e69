import { showToast } from '@/utils/toasts'

/** Tells people that a reply for which they have pressed Send hasn't gone out, and won't by itself. */
export const sayNotSent = (text: string, link?: string) =>
  showToast({ title: 'Reply not sent', text, variant: 'info', link })
