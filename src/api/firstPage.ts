const TICK_MS = 50
// The next of several requests that follow each other leaves after the last answer has been drawn.
const QUIET_TICKS = 4
const MAX_TICKS = 100

let running = 0

export async function countRequest<Answer>(answer: Promise<Answer>) {
  running++
  try {
    return await answer
  } finally {
    running--
  }
}

async function becomeQuiet() {
  let quiet = 0
  for (let tick = 0; tick < MAX_TICKS && quiet < QUIET_TICKS; tick++) {
    await new Promise((resolve) => setTimeout(resolve, TICK_MS))
    quiet = running ? 0 : quiet + 1
  }
}

let loaded = Promise.resolve()

/** The app says at its start when the frame around the first page is drawn. */
export const awaitFirstPage = (frameDrawn: Promise<unknown>) => (loaded = frameDrawn.then(becomeQuiet))

/**
 * Settles once the page that the app was opened with has its data, or after five seconds. What the frame around it asks
 * for waits until then, because on a slow line each request delays the others.
 */
export const firstPageLoaded = () => loaded
