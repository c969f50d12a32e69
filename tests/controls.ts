import { expect, test as base, type Locator } from '@playwright/test'
import { build, preview, type PreviewServer } from 'vite'

interface Controls {
  /** The part of the page that shows one control. */
  section: (name: string) => Locator
}

/** Each test begins on the page of controls. The built app goes without it, so this is a build that has it. */
export const test = base.extend<Controls, { server: PreviewServer }>({
  server: [
    async ({}, use, { parallelIndex }) => {
      const options = {
        mode: 'controls',
        logLevel: 'error',
        build: { outDir: `node_modules/.controls-${parallelIndex}` },
      } as const
      await build(options)
      const server = await preview({ ...options, preview: { port: 0, strictPort: false } })
      await use(server)
      await server.close()
    },
    { scope: 'worker', timeout: 120_000 },
  ],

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
