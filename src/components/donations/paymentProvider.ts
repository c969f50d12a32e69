import { loadScript } from '@/utils/loadScript'
import { settings } from '@/utils/settings'

/** A single amount in pounds, a choice of three (1, 5, 10 or 2, 5, 10), or any amount. */
export type ValueCode = keyof typeof settings.donateButtons

interface ButtonOptions {
  env: 'production'
  hosted_button_id: string
  image: { src: string; title: string; alt: string }
  onComplete: (donation: { amt: string }) => void
}

declare global {
  interface Window {
    PayPal?: { Donation: { Button: (options: ButtonOptions) => { render: (selector: string) => unknown } } }
  }
}

/** Loads the provider's script, and resolves to its factory of donate buttons. */
export async function loadButtonFactory() {
  await loadScript(settings.donateScript)
  if (!window.PayPal) throw new Error("The payment provider's script did not start")
  return window.PayPal.Donation
}
