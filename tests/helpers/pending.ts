import { expect, type Page } from '@playwright/test'

/** Presses "Load all", and waits until the page has scrolled to the end of the queue. */
export async function loadAll(page: Page) {
  const button = page.getByRole('button', { name: 'Load all' })
  await button.click()
  await expect(button).toHaveAttribute('aria-busy', 'false')
  await expect(page.locator('[id^=post-]').last()).toBeInViewport()
}
