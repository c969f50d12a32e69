import type { Page } from '@playwright/test'
import type { App } from 'vue'
import { accessibilityFaults } from './helpers/accessibilityFaults'
import { expect, signIn, test, type SignIn } from './helpers/app'
import { SAMPLE_ADDRESSES } from './helpers/sampleAddresses'

const WIDTH = 360
const NOT_FOUND = '/[...path]'

test.use({ viewport: { width: WIDTH, height: 640 } })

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

test('every route has a sample address', async ({ page }) => {
  await page.goto('/about')
  await page.locator('main').waitFor()
  const { all, found } = await askRouter(page, Object.values(SAMPLE_ADDRESSES).flat())
  expect(all).toContain(NOT_FOUND)
  expect(all.filter((name) => !found.includes(name))).toEqual([])
})

for (const [who, addresses] of Object.entries(SAMPLE_ADDRESSES)) {
  for (const address of addresses) {
    test(`${who} opens ${address}`, async ({ page, baseURL }) => {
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

      await (who === 'visitor' ? page.goto(address) : signIn(page, who as SignIn, address))
      await page.waitForLoadState('networkidle')
      const content = page.locator('main').or(page.getByRole('dialog'))
      await expect(content.filter({ hasText: /\w/ }).first()).toBeVisible()

      const width = await page.evaluate(() => document.documentElement.scrollWidth)
      if (width > WIDTH) faults.push(`${width} pixels wide`)
      faults.push(...(await deadLinks(page)).map((link) => `dead link: ${link}`))
      faults.push(...(await accessibilityFaults(page)))
      expect(faults).toEqual([])
    })
  }
}
