import { existsSync, mkdirSync, renameSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, test as base, type Locator } from '@playwright/test'
import { build, type PreviewServer } from 'vite'
import { startServer } from './startServer'

interface Controls {
  /** The part of the page that shows one control. */
  section: (name: string) => Locator
}

const BUILD_TIMEOUT_MS = 180_000
const OPTIONS = { mode: 'controls', logLevel: 'error' } as const

/** Builds the app with the gallery once per run: the first worker to create `folder` builds, the others wait. */
async function buildOnce(folder: string) {
  const [unfinished, finished] = [join(folder, 'unfinished'), join(folder, 'dist')]
  mkdirSync(dirname(folder), { recursive: true })
  if (mkdirSync(folder, { recursive: true })) {
    await build({ ...OPTIONS, build: { outDir: unfinished } })
    renameSync(unfinished, finished)
  }
  await expect.poll(() => existsSync(finished), { timeout: BUILD_TIMEOUT_MS }).toBe(true)
  return finished
}

/** Each test begins in the gallery of controls, which the normal build leaves out. */
export const test = base.extend<Controls, { server: PreviewServer }>({
  server: [
    async ({}, use, { project }) => {
      // Playwright empties its output folder before each run.
      const outDir = await buildOnce(join(project.outputDir, 'gallery'))
      const server = await startServer({ ...OPTIONS, build: { outDir } })
      await use(server)
      await server.close()
    },
    { scope: 'worker', timeout: BUILD_TIMEOUT_MS },
  ],

  // Some give the page permissions.
  reuseContext: false,

  baseURL: async ({ server }, use) => use(server.resolvedUrls!.local[0]),

  page: async ({ page }, use) => {
    await page.goto('/controls')
    await expect(page.getByRole('heading', { name: 'Controls' })).toBeVisible()
    await use(page)
  },

  section: async ({ page }, use) =>
    use((name) => page.locator('section', { has: page.getByRole('heading', { name, exact: true }) })),
})

export { expect }
