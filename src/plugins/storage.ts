import localforage from 'localforage'

/** The saved state: one JSON text for each store, so that a change costs only the store that it is in. */
export type Saved = Record<string, string>

/** The stores with the session, drafts and choices. They are saved at once, even when storage is nearly full. */
export const FUNCTIONAL_PARTS = ['auth', 'compose', 'reply', 'misc']

const KEY = 'velmo'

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

  const storage = localforage.createInstance({ name: 'tendrix', storeName: 'state' })
  let smaller = flag.isSet('useSmaller2')

  async function read(): Promise<Saved> {
    const legacy = readLegacyCopy()
    if (legacy) return legacy
    if (flag.isSet('disableIndexedDB')) await storage.setDriver(localforage.LOCALSTORAGE)
    return (await storage.getItem<Saved>(KEY)) ?? {}
  }

  /**
   * Tries several ways to write the state, and resolves to whether one worked. Each attempt takes a new
   * snapshot, so that older state never overwrites newer.
   */
  async function write(snapshot: () => Saved): Promise<boolean> {
    const put = () => storage.setItem(KEY, smaller ? functional(snapshot()) : snapshot())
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
        closeDatabase()
        await put()
        smaller = wasSmaller
      },
      async () => {
        closeDatabase()
        await storage.setDriver(localforage.LOCALSTORAGE)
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

  function closeDatabase() {
    const { _dbInfo } = storage as unknown as { _dbInfo?: { db?: IDBDatabase } }
    _dbInfo?.db?.close()
  }

  return { read, write }
}

/** Earlier versions left one text under a plain key. Its caches are out of date; the rest still counts. */
function readLegacyCopy(): Saved | undefined {
  try {
    const text = localStorage.getItem(KEY)
    if (!text) return undefined
    const state: Record<string, object> = JSON.parse(text) ?? {}
    localStorage.removeItem(KEY)
    return Object.fromEntries(
      FUNCTIONAL_PARTS.filter((id) => state[id]).map((id) => [id, JSON.stringify(state[id])]),
    )
  } catch (error) {
    console.log('Failed to migrate', error)
    return undefined
  }
}
