/*
 * Rewrites the server's JSON on its way to the page, to see how the app copes with two other forms
 * of answer. One test turns numbers and flags into text on two pages, the other fills empty
 * message pages with the last full one and counts requests. Both fetch the real answer first, so
 * status and headers stay the server's, and both set their route before signing in, so that the
 * first answers are altered too.
 */
import type { Route } from '@playwright/test'
import { expect, signIn, test } from './helpers/app'

// Other forms in which a server may answer.

/** Numbers and flags as text. The app sends `context` and `persistent` back as they came. */
function asText(value: unknown, field = ''): unknown {
  // Number comes before String so that flags become digits: true gives '1', false '0' and 12 '12'.
  if (typeof value === 'number' || typeof value === 'boolean') return String(Number(value))
  // Null has the type 'object' as well, so it must return here, before Object.entries would throw
  // on it.
  if (typeof value !== 'object' || !value || ['context', 'persistent'].includes(field)) return value
  if (Array.isArray(value)) return value.map((entry) => asText(entry))
  return Object.fromEntries(Object.entries(value).map(([name, inner]) => [name, asText(inner, name)]))
}

async function answerAsText(route: Route) {
  const response = await route.fetch()
  await route.fulfill({ response, json: asText(await response.json()) })
}

// Requests may be on their way when a test ends.
test.afterEach(({ page }) => page.unrouteAll({ behavior: 'ignoreErrors' }))

test('numbers and flags that come as text work like any others', async ({ page, openAs }) => {
  await page.route('**/api/**', answerAsText)
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  await expect(page.getByRole('article').first()).toBeVisible()

  const other = await openAs('visitor', 'about:blank')
  await other.route('**/api/**', answerAsText)
  await signIn(other, 'member', '/browse')
  const posts = other.getByRole('article')
  await expect(posts.filter({ hasText: 'Ashcombe' }).first()).toBeVisible()
  await other.getByLabel('Communities to view').selectOption('Dunmere Trovana')
  await expect(posts.filter({ hasText: 'Ashcombe' })).toHaveCount(0)
  await expect(posts.filter({ hasText: 'Dunmere' }).first()).toBeVisible()
  await other.unrouteAll({ behavior: 'ignoreErrors' })
})

test('a list ends although the server repeats its last page', async ({ page }) => {
  let last: object | undefined
  let requests = 0
  await page.route('**/api/messages?*', async (route) => {
    requests++
    const response = await route.fetch()
    const answer = await response.json()
    // An empty page gets the messages of the last full one but keeps its own context.
    if (answer.messages.length) last = answer
    await route.fulfill({ response, json: { ...last, context: answer.context } })
  })
  await signIn(page, 'member', '/myposts')
  await expect(page.locator('#post-171')).toBeVisible()
  await page.waitForLoadState('networkidle')
  expect(requests).toBeLessThan(10)
})
