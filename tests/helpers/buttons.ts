import { expect, type Locator, type Page } from '@playwright/test'

export const button = (within: Page | Locator, name: string) =>
  within.getByRole('button', { name, exact: true })

/** Presses a button of the open dialog, and waits until the dialog has closed. */
export async function confirmDialog(page: Page, label: string) {
  await button(page.getByRole('dialog'), label).click()
  await expect(page.getByRole('dialog')).toBeHidden()
}
