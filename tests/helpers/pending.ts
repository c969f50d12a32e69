import type { Page } from '@playwright/test'

/** Presses "Load all", and waits until the page has scrolled to the end of the queue. */
export async function loadAll(page: Page) {
  const arrival = await page.evaluateHandle(() => ({
    done: new Promise<void>((resolve) => {
      addEventListener('scrollend', () => scrollY > 3 * innerHeight && resolve())
    }),
  }))
  await page.getByRole('button', { name: 'Load all' }).click()
  await arrival.evaluate(({ done }) => done)
}
