import type { Page } from '@playwright/test'
import type { App } from 'vue'
import { accessibilityFaults } from './helpers/accessibilityFaults'
import { addEntries } from './helpers/addEntries'
import { expect, signIn, test, type SignIn } from './helpers/app'
import { followLink } from './helpers/followLink'
import { SAMPLE_ADDRESSES } from './helpers/sampleAddresses'

const WIDTH = 360
const NOT_FOUND = '/[...path]'

// Here a browser's tabs share one process, which saves time.
test.use({
  viewport: { width: WIDTH, height: 640 },
  launchOptions: ({ launchOptions }, use) =>
    use({ ...launchOptions, args: [...launchOptions.args!, '--renderer-process-limit=1'] }),
})

/** Asks the app's router for the names of all its pages, and for the page of each address. */
function askRouter(page: Page, addresses: string[]) {
  return page.evaluate((addresses) => {
    const { __vue_app__: app } = document.querySelector('#app') as Element & { __vue_app__: App }
    const router = app.config.globalProperties.$router
    return {
      all: router.getRoutes().flatMap(({ name }) => (name ? String(name) : [])),
      found: addresses.map((address) => String(router.resolve(address).name)),
    }
  }, addresses)
}

/** Links that lead neither to a page nor to a file of the sandbox. */
async function deadLinks(page: Page) {
  const links = await page.evaluate(() => [
    ...new Set(
      [...document.querySelectorAll<HTMLAnchorElement>('a[href]')]
        .filter((link) => link.origin === location.origin && link.pathname !== location.pathname)
        .map((link) => link.pathname),
    ),
  ])
  const { found } = await askRouter(page, links)
  const dead: string[] = []
  for (const link of links.filter((_, index) => found[index] === NOT_FOUND)) {
    const answer = await page.request.get(link)
    if (!answer.ok() || (await answer.text()).includes('id="app"')) dead.push(link)
  }
  return dead
}

/** Shows what is new, scrolls on until the page's list has ended, and returns the title and what stands there. */
async function readToEnd(page: Page) {
  // A tab behind another draws nothing, so its list would load no further.
  await page.bringToFront()
  const showNew = page.getByRole('button', { name: /^Show \d+ new/ })
  if (await showNew.isVisible()) await showNew.click()
  await page.evaluate(async () => {
    const { documentElement } = document
    const start = performance.now()
    scrollTo(0, 0)
    do {
      if (performance.now() - start > 5000) {
        throw new Error(`No end of the page at ${scrollY} of ${documentElement.scrollHeight} pixels`)
      }
      scrollBy(0, innerHeight)
      await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)))
    } while (scrollY + innerHeight < documentElement.scrollHeight - 1)
  })
  const more = page.locator('.list:not(.boxed, .upwards) > div > [role=status]')
  await expect(more).toHaveCount(0, { timeout: 500 })
  const texts = await page.evaluate(() => {
    // The console shows a visitor nothing but the login.
    const main = (document.querySelector('main') ?? new DocumentFragment()).cloneNode(true) as Element
    // Only the cards near the view are drawn, and the groups of posts on a map have no fixed order.
    for (const place of main.querySelectorAll('.card-place')) place.textContent = place.id
    for (const map of main.querySelectorAll('.leaflet-pane')) map.remove()
    const nodes = document.createTreeWalker(main, NodeFilter.SHOW_TEXT)
    const found: string[] = []
    while (nodes.nextNode()) found.push(nodes.currentNode.nodeValue!.trim())
    // The first page that shows something as new has marked it as seen.
    return found.filter((text) => text && text !== 'New')
  })
  const count = /^\(\d+\) /
  const time = /\b(a few seconds|a minute|\d+ minutes|\d+:\d+:\d+)\b/g
  return [(await page.title()).replace(count, ''), ...texts.map((text) => text.replace(time, 'now'))]
}

test('every route has a sample address', async ({ page }) => {
  await page.goto('/about')
  await page.locator('main').waitFor()
  const { all, found } = await askRouter(page, Object.values(SAMPLE_ADDRESSES).flat())
  expect(all).toContain(NOT_FOUND)
  expect(all.filter((name) => !found.includes(name))).toEqual([])
})

for (const [who, addresses] of Object.entries(SAMPLE_ADDRESSES)) {
  for (const address of addresses) {
    test(`${who} opens ${address}`, async ({ page, context, baseURL }) => {
      const faults: string[] = []
      page.on('pageerror', (error) => faults.push(`uncaught: ${error.message}`))
      page.on('console', (line) => {
        // The app's own handler logs what it catches. The browser's lines about resources are covered below.
        const isOwn = line.type() === 'error' && !line.text().startsWith('Failed to load resource')
        if (isOwn) faults.push(`logged: ${line.text()}`)
      })
      page.on('response', (response) => {
        const isApi = response.url().startsWith(`${baseURL}/api/`)
        if (isApi && !response.ok()) faults.push(`${response.status()}: ${response.url()}`)
      })

      // Jobs and stories are shuffled.
      await context.addInitScript(() => (Math.random = () => 0))
      await (who === 'visitor' ? page.goto(address) : signIn(page, who as SignIn, address))
      await page.waitForLoadState('networkidle')
      const content = page.locator('main').or(page.getByRole('dialog'))
      await expect(content.filter({ hasText: /\w/ }).first()).toBeVisible()

      const width = await page.evaluate(() => document.documentElement.scrollWidth)
      if (width > WIDTH) faults.push(`${width} pixels wide`)
      faults.push(...(await deadLinks(page)).map((link) => `dead link: ${link}`))
      faults.push(...(await accessibilityFaults(page)))
      expect(faults).toEqual([])

      // The other frame has a title, a bar and a login of its own.
      await followLink(page, new URL(page.url()).pathname.startsWith('/tendrix') ? '/about' : '/tendrix')
      await addEntries(page)
      await page.goBack()
      const opened = await context.newPage()
      await opened.goto(page.url())
      await expect(async () => expect(await readToEnd(page)).toEqual(await readToEnd(opened))).toPass({
        timeout: 20_000,
      })
      expect(faults).toEqual([])
    })
  }
}
