/*
 * Times the opening of a chat and a keystroke in it, and counts the requests and the changes to
 * the message list. The page is signed in and idle before it is slowed down, so that loading the
 * list of chats does not enter the figures.
 */
import { signIn, test } from '../helpers/app'
import { keystrokeTime, report, requestsDuring, SCALE, timeToShow } from './measure'
import { slowPhone } from './slowPhone'

test.describe.configure({ timeout: 120_000 })
test.use({ scale: SCALE })

test('opening a chat, and typing in it', async ({ page }) => {
  await signIn(page, 'member', '/chats')
  await page.waitForLoadState('networkidle')
  await slowPhone(page)

  const paths = await requestsDuring(page, async () => {
    report('opening a chat', await timeToShow(page, '/chats/1', '.chat-message'), 'ms', 1000)
  })
  report(`requests (${paths.join(' ')})`, paths.length, '', 5)

  // The handle refers to the live array in the page. Records pushed while typing are therefore
  // there when its length is read at the end.
  const changes = await page.getByRole('log', { name: 'Messages' }).evaluateHandle((messages) => {
    const changes: MutationRecord[] = []
    const observer = new MutationObserver((records) => changes.push(...records))
    observer.observe(messages, { childList: true, subtree: true, characterData: true })
    return changes
  })
  const box = page.getByRole('textbox', { name: 'Chat message' })
  report('a keystroke', await keystrokeTime(box, 'See you at six'), 'ms', 50)
  report('changes to messages while typing', await changes.evaluate(({ length }) => length), '', 0)
})
