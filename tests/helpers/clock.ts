import { expect, type Page, type Request } from '@playwright/test'

/** Gives the page a clock that the test can put forward. Call it before the page opens. */
export async function installClock(page: Page) {
  const unanswered = new Set<Request>()
  page.on('request', (request) => request.url().includes('/api/') && unanswered.add(request))
  page.on('requestfinished', (request) => unanswered.delete(request))
  page.on('requestfailed', (request) => unanswered.delete(request))
  await page.clock.install()

  async function waitingFor() {
    // The page first acts on the answers that it has, which may send further requests.
    await page.evaluate(() => new Promise(requestAnimationFrame))
    return [...unanswered].map((request) => request.url())
  }

  return {
    /** Waits for open requests first: they would time out, and a poll sets its timer only after its answer. */
    async skip(milliseconds: number) {
      await expect.poll(waitingFor).toEqual([])
      await page.clock.fastForward(milliseconds)
    },
  }
}

/** Stops the page's timers, so that what shows only for a moment stays until `page.clock.resume()`. */
export async function pauseClock(page: Page) {
  // The time to pause at must still lie ahead when the page gets it.
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 20_000)
}

/** Puts the app into the background, or brings it back. */
export const setVisibility = (page: Page, value: DocumentVisibilityState) =>
  page.evaluate((value) => {
    Object.defineProperty(document, 'visibilityState', { value, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }, value)
