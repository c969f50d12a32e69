import type { Page } from '@playwright/test'

/** After a decision was held back, the next press counts only once somebody can have read the reason. */
export const readAgain = (page: Page) => page.waitForTimeout(1100)
