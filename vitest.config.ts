import { availableParallelism } from 'node:os'
import { mergeConfig, type Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import vite from './vite.config.ts'

// The time zone and the language of the network's members, so that dates and figures read the same on every machine. The
// workers take them over when they start.
process.env.TZ = 'Europe/London'
process.env.LC_ALL = 'en_GB.UTF-8'

/** With a single worker, Vitest runs all files of a `vmForks` project in one context, where they share state. */
const atLeastTwoWorkers: Plugin = {
  name: 'at-least-two-workers',
  configureVitest({ vitest, project }) {
    project.config.maxWorkers = Math.max(2, vitest.config.maxWorkers ?? availableParallelism() - 1)
  },
}

export default mergeConfig(
  vite({ command: 'serve', mode: 'test' }),
  defineConfig({
    plugins: [atLeastTwoWorkers],
    test: {
      restoreMocks: true,
      // Other checks share the processor during `npm test`.
      testTimeout: 30_000,
      projects: [
        {
          extends: true,
          test: {
            name: 'app',
            include: ['src/**/*.test.ts'],
            environment: 'happy-dom',
            // Each file gets a fresh context instead of a fresh process, which takes a quarter of the time.
            pool: 'vmForks',
            // The build of axios that the app ships; the one for Node.js doesn't load in such a context.
            alias: { axios: 'axios/dist/browser/axios.cjs' },
          },
        },
        {
          extends: true,
          test: { name: 'sandbox', include: ['{sandbox,scripts}/**/*.test.ts'], environment: 'happy-dom' },
        },
      ],
      vmMemoryLimit: '1GB',
    },
  }),
)
