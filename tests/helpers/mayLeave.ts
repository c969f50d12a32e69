import type { Page } from '@playwright/test'

/** Whether the browser would reload or close the page without a question. */
export const mayLeave = (page: Page) =>
  page.evaluate(() => dispatchEvent(new Event('beforeunload', { cancelable: true })))
