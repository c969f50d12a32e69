import type { Result } from 'axe-core'
import { expect, test as base, type Page } from '@playwright/test'
import { createRequire } from 'node:module'
import { createServer, type ViteDevServer } from 'vite'
import { test as built } from './app'

const axe = createRequire(import.meta.url).resolve('axe-core')

/** The page of controls is in the dev server only. */
const test = base.extend<object, { server: ViteDevServer }>({
  server: [
    async ({}, use) => {
      const server = await createServer({
        logLevel: 'error',
        cacheDir: 'node_modules/.vite-controls',
        server: { port: 0, strictPort: false, hmr: false, watch: null },
        // Found while a page is open, a library would reload it.
        optimizeDeps: { entries: ['index.html', 'src/**/*.vue'] },
      })
      await server.listen()
      await use(server)
      await server.close()
    },
    { scope: 'worker', timeout: 60_000 },
  ],

  baseURL: async ({ server }, use) => use(server.resolvedUrls!.local[0]),
})

test.describe.configure({ mode: 'default', timeout: 60_000 })

async function openControls(page: Page) {
  await page.goto('/controls')
  // The dev server prepares its files when they are first asked for.
  await expect(page.getByRole('heading', { name: 'Toggles' })).toBeVisible({ timeout: 30_000 })
}

async function findFaults(page: Page) {
  await page.addScriptTag({ path: axe })
  const faults = await page.evaluate(async () => {
    const { axe } = window as unknown as { axe: { run: () => Promise<{ violations: Result[] }> } }
    return (await axe.run()).violations
  })
  return faults
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join(' ')}`)
}

for (const width of [390, 1280]) {
  test(`everybody can use the controls, ${width} pixels wide`, async ({ page }) => {
    await page.setViewportSize({ width, height: 844 })
    await openControls(page)
    expect(await findFaults(page)).toEqual([])
    expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBeLessThanOrEqual(width)

    await page.getByRole('button', { name: 'Own question' }).click()
    await expect(page.getByRole('dialog')).toBeVisible()
    expect(await findFaults(page)).toEqual([])
  })
}

test('everything to press is large enough for a thumb', async ({ page }) => {
  await openControls(page)
  const controls = page.locator('.btn:visible, .form-control:visible, .form-select:visible, .toggle:visible')
  // Some grow into their place.
  await expect
    .poll(() =>
      controls.evaluateAll((all) =>
        all.filter((control) => control.getBoundingClientRect().height < 44).map((small) => small.outerHTML),
      ),
    )
    .toEqual([])
})

test('a question is answered by its buttons and keys, and the focus returns', async ({ page }) => {
  await openControls(page)
  const ask = page.getByRole('button', { name: 'Own question' })
  const dialog = page.getByRole('dialog')
  const answers: [string, () => Promise<unknown>][] = [
    ['Confirmed', () => dialog.getByRole('button', { name: 'Confirm' }).click()],
    ['Cancelled', () => dialog.getByRole('button', { name: 'Cancel' }).click()],
    ['Confirmed', () => dialog.getByRole('button', { name: 'Confirm' }).press('Enter')],
    ['Cancelled', () => page.keyboard.press('Escape')],
  ]
  for (const [answer, give] of answers) {
    await ask.click()
    await expect(dialog).toContainText('Remove Ashcombe')
    await expect(dialog).toBeFocused()
    await give()
    await expect(dialog).toBeHidden()
    await expect(page.getByText(answer, { exact: true })).toBeVisible()
    await expect(ask).toBeFocused()
  }
})

test('a switch goes back when its state could not be saved', async ({ page }) => {
  await openControls(page)
  const failing = page.getByRole('switch', { name: 'Failing' })
  await failing.press('Space')
  await expect(failing).toBeChecked()
  await expect(failing).not.toBeChecked()

  const saved = page.getByRole('switch', { name: 'Saved' })
  await saved.press('Space')
  await expect(saved).not.toHaveAttribute('aria-busy', 'true')
  await expect(saved).toBeChecked()
})

built('the page of controls is not in the built app', async ({ page }) => {
  await page.goto('/controls')
  await expect(page.getByText("doesn't seem to exist")).toBeVisible()
})
