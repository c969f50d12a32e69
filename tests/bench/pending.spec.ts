import { actAs, expect, signIn, test } from '../helpers/app'
import { report, SCALE } from './measure'
import { slowPhone } from './slowPhone'

test.describe.configure({ timeout: 300_000 })
test.use({ scale: SCALE })

test('an approved card goes, and a new post leaves the others alone', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  const cards = page.getByRole('article')
  await cards.first().waitFor()
  await slowPhone(page)
  await page.waitForTimeout(3000)

  const heading = await cards.first().getByRole('heading').innerText()
  await page.evaluate(() => {
    const page = window as unknown as { gone: Promise<number>; answered: number }
    const first = document.querySelector('article')!
    page.gone = new Promise((resolve) => {
      new MutationObserver(() => {
        if (!first.isConnected) resolve(performance.now())
      }).observe(document.body, { childList: true, subtree: true })
    })
    new PerformanceObserver((list) => {
      for (const entry of list.getEntries()) {
        if (entry.name.endsWith('/api/message'))
          page.answered ??= (entry as PerformanceResourceTiming).responseEnd
      }
    }).observe({ type: 'resource' })
  })
  await cards.first().getByRole('button', { name: 'Approve' }).click()
  await expect(page.getByRole('heading', { name: heading, exact: true })).toHaveCount(0)
  const delay = await page.evaluate(async () => {
    const { gone, answered } = window as unknown as { gone: Promise<number>; answered: number }
    return (await gone) - answered
  })
  report('from the answer until the approved card is gone', delay, 'ms', 100)

  await page.waitForTimeout(3000)
  await page.evaluate(() => {
    const page = window as unknown as { redrawn: string[] }
    page.redrawn = []
    for (const article of document.querySelectorAll('article')) {
      new MutationObserver((changes) => {
        page.redrawn.push(
          ...changes.map(({ target }) => (target as Element).outerHTML?.slice(0, 80) ?? target.textContent),
        )
      }).observe(article, { childList: true, subtree: true, characterData: true })
    }
  })
  const { id } = await actAs(page, 'member', 'PUT', '/message', {
    ...{ msgtype: 'Offer', item: 'Kettle', location: 'SB1 1AA', textbody: 'Works well.', groupid: 1 },
  })
  await actAs(page, 'member', 'POST', '/message', { action: 'JoinAndPost', id, email: 'member@sandbox.test' })
  await page.getByRole('button', { name: 'Show 1 new post' }).click({ timeout: 45_000 })
  await expect(page.getByRole('heading', { name: /Kettle/ })).toHaveCount(1)
  const redrawn = await page.evaluate(() => (window as unknown as { redrawn: string[] }).redrawn)
  // Ages such as "5 minutes ago" may change.
  const changes = redrawn.filter((text) => !/ago/.test(text))
  if (changes.length) console.log(changes.slice(0, 5))
  report('parts of other cards drawn again for a new post', changes.length, '', 0)
})
