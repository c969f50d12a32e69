import { test as base } from '@playwright/test'
import { build, preview, type PreviewServer } from 'vite'

/** For the page of controls, which the app itself goes without: a build that has it. */
export const test = base.extend<object, { server: PreviewServer }>({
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
})
