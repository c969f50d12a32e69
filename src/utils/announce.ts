import { shallowReactive } from 'vue'

/** What screen readers are to say. `App` draws it, out of sight. */
export const announcements = shallowReactive<{ id: number; text: string }[]>([])

// A new focus silences what is being said. After a closing dialog it takes so long until the focus rests.
const DELAY_MS = 600
const KEPT_MS = 3000
const ENOUGH_MS = 1000

let lastId = 0
let saidAt = -Infinity

/** For whoever says something in another way, such as in a toast. */
export const noteSaid = () => (saidAt = performance.now())

/** Has screen readers say what others see. The shared controls do this for every screen. */
export function announce(text: string) {
  noteSaid()
  const entry = { id: ++lastId, text }
  setTimeout(() => announcements.push(entry), DELAY_MS)
  setTimeout(() => announcements.splice(announcements.indexOf(entry), 1), KEPT_MS)
}

/** Says that a button has worked, unless what it did has just said more. */
export function announceDone(label: string) {
  if (performance.now() - saidAt > ENOUGH_MS) announce(`${label}: done`)
}
