import { database, localCopy, type Saved } from './database'

/** The stores with the session, drafts and choices. They are saved at once, even when storage is nearly full. */
export const FUNCTIONAL_PARTS = ['auth', 'compose', 'reply', 'misc']

const LEGACY_KEY = 'velmo'

const flag = {
  isSet: (name: string) => !!localStorage.getItem(name),
  set: (name: string) => {
    try {
      localStorage.setItem(name, 'true')
    } catch {
      // The flag only saves the next start a failed attempt.
    }
  },
}

export const functional = (state: Saved): Saved =>
  Object.fromEntries(Object.entries(state).filter(([id]) => FUNCTIONAL_PARTS.includes(id)))

/** Opens the device's storage for the saved state, if there is any. */
export function openStorage() {
  try {
    localStorage.setItem('velmotest', 'true')
  } catch (error) {
    console.log('No storage mechanism to persist store.', error)
    return undefined
  }

  let storage = flag.isSet('disableIndexedDB') ? localCopy : database
  let smaller = flag.isSet('useSmaller2')

  async function read(): Promise<Saved> {
    return readLegacyCopy() ?? (await storage.read()) ?? {}
  }

  /**
   * Tries several ways to write the state, and resolves to whether one worked. Each attempt takes a new
   * snapshot, so that older state never overwrites newer.
   */
  async function write(snapshot: () => Saved): Promise<boolean> {
    const put = () => storage.write(smaller ? functional(snapshot()) : snapshot())
    let wasSmaller = smaller

    const ways = [
      async () => {
        if (!smaller) await checkSpace(snapshot())
        await put()
      },
      async () => {
        wasSmaller = smaller
        smaller = true
        await put()
        flag.set('useSmaller2')
      },
      async () => {
        await database.close()
        await put()
        smaller = wasSmaller
      },
      async () => {
        storage = localCopy
        await put()
        flag.set('disableIndexedDB')
        smaller = wasSmaller
      },
    ]
    for (const way of ways) {
      try {
        await way()
        return true
      } catch (error) {
        console.log('Storage save failed', error)
      }
    }
    return false
  }

  async function checkSpace(state: Saved) {
    const size = Object.values(state).reduce((sum, text) => sum + text.length, 0)
    try {
      const { quota, usage = 0 } = await navigator.storage.estimate()
      if (quota && quota - usage >= size) return
      console.log('Storage too full, use smaller')
      flag.set('useSmaller2')
    } catch (error) {
      console.log('Quota exception, use smaller', error)
    }
    smaller = true
  }

  return { read, write }
}

/** Earlier versions left one text under a plain key. Its caches are out of date; the rest still counts. */
function readLegacyCopy(): Saved | undefined {
  try {
    const text = localStorage.getItem(LEGACY_KEY)
    if (!text) return undefined
    const state: Record<string, object> = JSON.parse(text) ?? {}
    localStorage.removeItem(LEGACY_KEY)
    return Object.fromEntries(
      FUNCTIONAL_PARTS.filter((id) => state[id]).map((id) => [id, JSON.stringify(state[id])]),
    )
  } catch (error) {
    console.log('Failed to migrate', error)
    return undefined
  }
}
