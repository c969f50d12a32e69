const KEY = 'velmoOwner'

const textOf = (id: number | undefined) => String(id ?? '')

/**
 * Records whose state may be saved on this device. Unlike the state itself it is written at once and seen by
 * every tab, so a sign-out holds although its write is cut off or another tab still has the sign-in.
 */
export const savedOwner = {
  is: (id: number | undefined) => localStorage.getItem(KEY) === textOf(id),

  allows: (id: number | undefined) => [null, textOf(id)].includes(localStorage.getItem(KEY)),

  set(id: number | undefined) {
    try {
      localStorage.setItem(KEY, textOf(id))
    } catch {
      localStorage.removeItem(KEY)
    }
  },

  /** Tells when somebody has signed out in another tab, or has signed in there in place of somebody else. */
  onChangeElsewhere(listener: (before: number, now: number) => void) {
    addEventListener('storage', ({ key, oldValue, newValue }) => {
      if (key === KEY && oldValue) listener(Number(oldValue), Number(newValue))
    })
  },
}
