import type { Page } from '@playwright/test'

/** The parts of the chats page. */
export function chatParts(page: Page) {
  const messages = page.getByRole('log', { name: 'Messages', exact: true })
  const list = page.getByRole('navigation', { name: 'Chat list' })
  return {
    messages,
    list,
    rows: list.locator('.chat-entry'),
    /** The last message that the server has. */
    last: messages.locator('article:not(.sending)').last(),
    box: page.getByRole('textbox', { name: 'Chat message' }),
    dialog: page.getByRole('dialog'),
    button: (name: string) => page.getByRole('button', { name, exact: true }),

    /** Opens another chat as a link would, without loading the app again. */
    async open(name: string) {
      await page.getByRole('link', { name: /^Chats/ }).click()
      await list.getByRole('link', { name }).click()
      await page.getByRole('heading', { name, level: 2 }).waitFor()
    },
  }
}
