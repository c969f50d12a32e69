import { database, localCopy } from './database'
import {
  applyChanges,
  changesBetween,
  FUNCTIONAL_PARTS,
  pickStores,
  textsOf,
  type Changes,
  type Saved,
} from './savedTexts'

const LEGACY_KEY = 'velmo'
const TIMEOUT_MS = 10_000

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

export type DeviceStorage = NonNullable<ReturnType<typeof openStorage>>

/** Opens the device's storage for the saved state, if there is any. Nothing is written unless `mayWrite` says so. */
export function openStorage(mayWrite: () => boolean) {
  try {
    localStorage.setItem('velmotest', 'true')
  } catch (error) {
    console.log('No storage mechanism to persist store.', error)
    return undefined
  }

  let storage = flag.isSet('disableIndexedDB') ? localCopy : database
  let smaller = flag.isSet('useSmaller2')
  /** What is there, as far as this tab has read or written it. Without it, the next write replaces everything. */
  let held: Saved | undefined

  async function readAll() {
    await migrate()
    return (held = await storage.read())
  }

  /** Resolves to nothing if the device doesn't answer. */
  async function read(): Promise<Saved | undefined> {
    const timeout = new Promise<undefined>((resolve) => setTimeout(resolve, TIMEOUT_MS))
    try {
      const saved = await Promise.race([readAll(), timeout])
      if (!saved) console.log('Storage does not answer: nothing is saved in this run')
      return saved
    } catch (error) {
      console.log('Storage getItem failed', error)
      return {}
    }
  }

  /** Earlier versions left one text under a plain key. Its caches are out of date; the rest still counts. */
  async function migrate() {
    try {
      const text = localStorage.getItem(LEGACY_KEY)
      if (!text) return
      // A photo's upload has ended with the page.
      const state = JSON.parse(text, (name, value) => (name === 'uploading' ? false : value)) ?? {}
      const texts = FUNCTIONAL_PARTS.map((id) => textsOf(id, state[id] ?? {}))
      await storage.write(Object.assign({}, ...texts), true)
      localStorage.removeItem(LEGACY_KEY)
    } catch (error) {
      console.log('Failed to migrate', error)
    }
  }

  /** Each attempt takes a new snapshot, so that older state never overwrites newer. */
  async function put(snapshot: () => Saved, isSmaller: boolean) {
    const texts = isSmaller ? pickStores(snapshot(), FUNCTIONAL_PARTS) : snapshot()
    if (!mayWrite()) return {}
    const before = held
    const changes = changesBetween(before ?? {}, texts)
    if (!before || Object.keys(changes).length) await storage.write(changes, !before)
    if (before) applyChanges(before, changes)
    else held = texts
    return changes
  }

  /** Tries several ways to write what has changed, and resolves to that, or to nothing when none worked. */
  async function write(snapshot: () => Saved): Promise<Changes | undefined> {
    const ways = [
      async () => {
        if (!smaller) await checkSpace(snapshot())
        return put(snapshot, smaller)
      },
      async () => {
        const changes = await put(snapshot, true)
        smaller = true
        flag.set('useSmaller2')
        return changes
      },
      async () => {
        await database.close()
        return put(snapshot, true)
      },
      async () => {
        storage = localCopy
        held = undefined
        const changes = await put(snapshot, true)
        flag.set('disableIndexedDB')
        return changes
      },
    ]
    for (const way of ways) {
      try {
        return await way()
      } catch (error) {
        console.log('Storage save failed', error)
      }
    }
    return undefined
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

  return {
    read,
    write,
    /** Another person's state takes the place of what is there. */
    replaceAll: () => (held = undefined),
    /** What another tab has written. */
    noteWritten: (changes: Changes) => held && applyChanges(held, changes),
  }
}
