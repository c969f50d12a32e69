// Has the browser tests type as an Android phone's keyboard does. It composes each word, which only a space or leaving the
// field ends. So the phone's Enter, or a tap on a button, comes while the last word is still composed. Chromium only.
import { expect, type CDPSession, type Locator, type Page } from '@playwright/test'

const sessions = new WeakMap<Page, Promise<CDPSession>>()
const composed = new WeakMap<Page, string>()

/** Fields in which a phone's keyboard composes. */
const isText = (element: Element) =>
  element.matches('textarea, [contenteditable=true], input:is([type=text], [type=search], :not([type]))')

/** Replaces `fill` of all locators, once in each worker. Other kinds of fields are filled as before. */
export function typeLikeAPhone(page: Page) {
  const locators = Object.getPrototypeOf(page.locator('body')) as Locator & { isPhone?: boolean }
  if (locators.isPhone) return
  locators.isPhone = true
  const { fill } = locators

  locators.fill = async function (this: Locator, text, options) {
    if (!text || !(await this.evaluate(isText, undefined, options))) return fill.call(this, text, options)
    const own = this.page()
    if (!sessions.has(own)) sessions.set(own, own.context().newCDPSession(own))
    const keyboard = await sessions.get(own)!
    const commit = (word: string) => keyboard.send('Input.insertText', { text: word })

    // Letters for a field that is still read-only would get lost.
    await expect(this).toBeEditable({ timeout: options?.timeout })
    // What is typed replaces only the word that is being composed, not all that is selected.
    const pending = composed.get(own)
    if (pending && (await this.evaluate((field) => field === document.activeElement))) await commit(pending)
    await this.selectText(options)
    await this.focus(options)
    const start = text.search(/\S+$/)
    const last = start < 0 ? '' : text.slice(start)
    if (text !== last) await commit(text.slice(0, text.length - last.length))
    const end = last.length
    if (last)
      await keyboard.send('Input.imeSetComposition', { text: last, selectionStart: end, selectionEnd: end })
    composed.set(own, last)
  }
}
