import type { Locator, Page } from '@playwright/test'

/** Leaves that much of the screen free, as a phone does that lays its keyboard over the page. */
export const openKeyboard = (page: Page, visibleHeight: number) =>
  page.evaluate((value) => {
    Object.defineProperty(visualViewport, 'height', { value })
    visualViewport!.dispatchEvent(new Event('resize'))
  }, visibleHeight)

export const bottomOf = (part: Locator) => part.evaluate((element) => element.getBoundingClientRect().bottom)
