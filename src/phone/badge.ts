import { isPhone } from './platform'

let shown: number | undefined

/** The number on the app's icon. A browser's tab has none, and some phones show none. */
export async function setBadgeCount(count: number) {
  const next = Number.isFinite(count) ? count : 0
  if (!isPhone() || next === shown) return
  shown = next
  try {
    const { Badge } = await import('@capawesome/capacitor-badge')
    await Badge.set({ count: next })
  } catch (error) {
    shown = undefined
    console.log('No badge', error)
  }
}
