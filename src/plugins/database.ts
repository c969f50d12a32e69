/** The saved state: one JSON text for each store, so that a change costs only the store that it is in. */
export type Saved = Record<string, string>

interface Storage {
  read: () => Promise<Saved | undefined>
  write: (state: Saved) => Promise<unknown>
}

const NAME = 'tendrix'
const STORE = 'state'
const KEY = 'velmo'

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

async function run<Result>(mode: IDBTransactionMode, send: (store: IDBObjectStore) => IDBRequest<Result>) {
  const transaction = await begin(mode)
  const request = send(transaction.objectStore(STORE))
  // A page that the browser freezes can't end its transaction any more, and the next page would wait for that.
  transaction.commit()
  return new Promise<Result>((resolve, reject) => {
    transaction.oncomplete = () => resolve(request.result)
    transaction.onabort = () => reject(transaction.error)
  })
}

/** Keeps the saved state in the browser's database. */
export const database: Storage & { close: () => Promise<void> } = {
  read: () => run('readonly', (store) => store.get(KEY)),
  write: (state: Saved) => run('readwrite', (store) => store.put(state, KEY)),
  close: async () => (await connection)?.close(),
}

const LOCAL_KEY = `${NAME}/${STORE}/${KEY}`

/** Keeps the saved state in local storage, for devices whose database fails. */
export const localCopy: Storage = {
  read: async () => JSON.parse(localStorage.getItem(LOCAL_KEY) ?? '{}'),
  write: async (state) => localStorage.setItem(LOCAL_KEY, JSON.stringify(state)),
}
