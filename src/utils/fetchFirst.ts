type Load = () => Promise<unknown>

/** A file with code that could not be fetched. */
export class MissingFile extends TypeError {
  constructor(
    readonly file: string,
    /** The server has answered, but not with the file: it has a new version of the app. */
    readonly isGone: boolean,
  ) {
    super(`Failed to import ${file}`)
  }
}

// A request that a lost line has swallowed may never be answered, and each further press would wait for it.
const PATIENCE_MS = 30_000

/** Asks for a file. How long its content takes doesn't matter once it comes. */
async function fetchPatiently(file: string, cache: RequestCache) {
  const patience = new AbortController()
  const timer = setTimeout(() => patience.abort(), PATIENCE_MS)
  return fetch(file, { cache, signal: patience.signal }).finally(() => clearTimeout(timer))
}

/** Fetches a file with code into the browser's cache. */
export async function fetchCode(file: string) {
  let isGone = false
  // The second time past the cache, which may hold a page in the place of the file.
  for (const cache of ['default', 'reload'] as const) {
    try {
      const answer = await fetchPatiently(file, cache)
      // Many hosts answer with `index.html` for a file that they lack.
      const isPage = /html/.test(answer.headers.get('Content-Type') ?? '')
      if (answer.ok && !isPage && (await answer.blob())) return
      isGone = answer.status < 500
    } catch {
      isGone = false
    }
  }
  throw new MissingFile(file, isGone)
}

/** The files that have been fetched, or are on their way. */
const fetched = new Map<string, Promise<void>>()

function fetchOnce(file: string) {
  const isLinked = document.querySelector(`script[src$="${file}"], link[href$="${file}"]`)
  if (!isLinked && !fetched.has(file)) {
    const request = fetchCode(file)
    fetched.set(file, request)
    request.catch(() => fetched.delete(file))
  }
  return fetched.get(file)
}

// The first page is asked for in the same task, and has no time for this.
let isStart = true
setTimeout(() => (isStart = false))

const SLOW_MS = 3000

let tellSlow: (loaded: Promise<unknown>) => void = () => {}
/** Calls back when somebody who has pressed something waits for its code. */
export const onSlowCode = (tell: typeof tellSlow) => (tellSlow = tell)

/**
 * Takes what Vite's function for `import()` is given: how to load a module, and the files that this needs. Has them fetched
 * first, because most browsers never ask again for code that they once failed to load.
 *
 * @public `vite.config.ts` puts it into the build.
 */
export function fetchFirst(load: Load, files: string[] = []): [Load, string[]] {
  if (isStart) return [load, files]
  // The list is empty if there is only one.
  const [, name] = /import\(\W+(.+?)["'`]/.exec(String(load)) ?? []
  const needed = files.length ? files : [`assets/${name}`]

  async function loadSafely() {
    const loaded = Promise.all(needed.map((file) => fetchOnce(`/${file}`)))
    const isPressed = navigator.userActivation?.isActive
    const timer = setTimeout(() => isPressed && tellSlow(loaded), SLOW_MS)
    await loaded.finally(() => clearTimeout(timer))
    return load()
  }
  return [loadSafely, []]
}
