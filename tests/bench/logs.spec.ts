/*
 * Measures the chat review queue and the logs as a moderator sees them. The queue is timed twice,
 * when it opens and when an approved message disappears; a search of the logs is judged by its
 * requests. For scrolling, a route multiplies the log entries, so that the list is long enough for
 * `countSlowFrames`.
 */
import { signIn, test } from '../helpers/app'
import { countSlowFrames, FRAMES, report, requestsDuring, SCALE, timeToShow } from './measure'
import { slowPhone } from './slowPhone'

test.describe.configure({ timeout: 300_000 })
test.use({ scale: SCALE })

test('the chat review queue', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix')
  await page.waitForLoadState('networkidle')
  await slowPhone(page)
  const paths = await requestsDuring(page, async () => {
    report('first held message', await timeToShow(page, '/tendrix/chats/review', '.review'), 'ms', 1500)
  })
  report(
    'requests for chats and members',
    paths.filter((path) => /chatrooms|\/messages|user/.test(path)).length,
    '',
    0,
  )

  const card = page.locator('.review').first()
  // The promise is wrapped in an object because an evaluation waits for a promise that it returns
  // directly. That would wait for the card to go before the click that removes it. The `evaluate`
  // after the click unwraps it.
  const gone = await card.evaluateHandle((element) => ({
    afterMs: new Promise<number>((resolve) => {
      // Drops the entries of earlier requests, so the one found below finished after this point.
      performance.clearResourceTimings()
      new MutationObserver(() => {
        if (element.isConnected) return
        const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
        // If the card goes before the answer is recorded, nothing resolves yet, and the next
        // change to the page looks again.
        const answer = requests.find(({ name }) => name.includes('/api/chatmessages'))
        if (answer) resolve(performance.now() - answer.responseEnd)
      }).observe(document.body, { childList: true, subtree: true })
    }),
  }))
  await card.getByRole('button', { name: 'Approve - Not Spam' }).click()
  report('a decided message is gone after', await gone.evaluate(({ afterMs }) => afterMs), 'ms', 100)
})

test('a search of the logs', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/logs')
  // Waits until the requests for the chosen community have ended, or they would count as part of
  // the search.
  await requestsDuring(page, () => page.getByLabel('Community').selectOption('1'))
  const paths = await requestsDuring(page, async () => {
    await page.getByRole('searchbox').pressSequentially('example')
    await page.keyboard.press('Enter')
  })
  report('requests for a search', paths.filter((path) => path === '/api/logs').length, '', 1)
})

test('scrolling through the logs', async ({ page }) => {
  // Set before signing in, so that the first page of logs is multiplied too.
  await page.route('**/api/logs*', async (route) => {
    const query = new URL(route.request().url()).searchParams
    const { logs } = await (await route.fetch()).json()
    const from = Number(query.get('context[id]') ?? 0)
    // Repeats the server's entries under new ids. With a context id of 30 and a limit of 20 these
    // are 31 to 50, and 50 goes back as the next context; without a context they start at 1.
    const many = Array.from({ length: Number(query.get('limit')) }, (_, n) => ({
      ...logs[n % logs.length],
      id: from + n + 1,
    }))
    await route.fulfill({ json: { ret: 0, logs: many, context: { id: from + many.length } } })
  })
  await signIn(page, 'moderator', '/tendrix/logs')
  await page.getByLabel('Community').selectOption('1')
  await page.locator('.log').first().waitFor()
  await slowPhone(page)
  report(`slow frames in ${FRAMES}`, await countSlowFrames(page, { card: '.log' }), '', 10)
})
