import type { Changes, Saved } from './savedTexts'

interface Storage {
  read: () => Promise<Saved>
  /** Changes some texts in one step. With `anew`, it removes all others. */
  write: (changes: Changes, anew: boolean) => Promise<unknown>
}

const NAME = 'tendrix'
const STORE = 'state'

let connection: Promise<IDBDatabase> | undefined

function connect() {
  return (connection = new Promise((resolve, reject) => {
    const opening = indexedDB.open(NAME)
    opening.onupgradeneeded = () => opening.result.createObjectStore(STORE)
    opening.onsuccess = () => resolve(opening.result)
    opening.onerror = () => reject(opening.error)
  }))
}

async function begin(mode: IDBTransactionMode) {
  try {
    return (await (connection ?? connect())).transaction(STORE, mode)
  } catch {
    // The connection is closed, as a phone does to an app in the background.
    return (await connect()).transaction(STORE, mode)
  }
}

/** Resolves to what `send` returned, once the transaction is over. */
async function run<Result>(mode: IDBTransactionMode, send: (store: IDBObjectStore) => Result) {
  const transaction = await begin(mode)
  const result = send(transaction.objectStore(STORE))
  // A page that the browser freezes can't end its transaction any more, and the next page would wait for that. Reads end
  // by themselves: after a commit, older versions of Chromium may call one complete before they give its result.
  if (mode === 'readwrite') transaction.commit()
  return new Promise<Result>((resolve, reject) => {
    transaction.oncomplete = () => resolve(result)
    transaction.onabort = () => reject(transaction.error)
  })
}

/** Keeps the saved state in the browser's database: a record with the place and the text for each text. */
export const database: Storage & { close: () => Promise<void> } = {
  async read() {
    const { result } = await run('readonly', (store) => store.getAll())
    return Object.fromEntries(result)
  },

  write: (changes, anew) =>
    run('readwrite', (store) => {
      if (anew) store.clear()
      for (const [place, text] of Object.entries(changes)) {
        if (text === undefined) store.delete(place)
        else store.put([place, text], place)
      }
    }),

  close: async () => (await connection)?.close(),
}

const LOCAL_KEY = `${NAME}/${STORE}`

/** Keeps the saved state in local storage, for devices whose database fails. */
export const localCopy: Storage = {
  read: async () => JSON.parse(localStorage.getItem(LOCAL_KEY) ?? '{}'),

  // JSON leaves out what is undefined.
  async write(changes, anew) {
    const held = anew ? {} : await localCopy.read()
    localStorage.setItem(LOCAL_KEY, JSON.stringify({ ...held, ...changes }))
  },
}
