import { useAuthStore } from '../auth'

const KEY = 'velmoDonations'
const KEPT_FOR_MS = 90 * 24 * 60 * 60 * 1000

/** `unknown`: it was sent, and no answer has come. */
export type SentOutcome = 'recorded' | 'unknown'

type Sent = Record<string, { outcome: SentOutcome; at: number }>

function read(): Sent {
  try {
    return JSON.parse(localStorage.getItem(KEY) ?? '{}')
  } catch {
    return {}
  }
}

/** A donation's key says nothing of its donor, and only the person who has sent it finds it again. */
async function keyOf(description: string) {
  const text = `${useAuthStore().ownerId} ${description}`
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text))
  return btoa(String.fromCharCode(...new Uint8Array(digest)))
}

/**
 * Remembers which donations the signed-in person has sent from this device, also after they have signed out. Unlike
 * the stores' state this is written at once and shared by all tabs, so that it holds when the page is closed while
 * one is on its way.
 */
export const sentDonations = {
  get: async (description: string) => read()[await keyOf(description)]?.outcome,

  /** Without an outcome the donation is forgotten, and may be sent again. */
  async set(description: string, outcome?: SentOutcome) {
    const key = await keyOf(description)
    const others = Object.entries(read()).filter(
      ([other, { at }]) => other !== key && at > Date.now() - KEPT_FOR_MS,
    )
    const sent = Object.fromEntries(others)
    if (outcome) sent[key] = { outcome, at: Date.now() }
    try {
      localStorage.setItem(KEY, JSON.stringify(sent))
    } catch (error) {
      console.log('Sent donation not remembered', error)
    }
  },
}
