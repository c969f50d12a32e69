import { mergeConfig } from 'vite'
import { defineConfig } from 'vitest/config'
import vite from './vite.config.ts'

export default mergeConfig(
  vite({ command: 'serve', mode: 'test' }),
  defineConfig({
    test: {
      include: ['src/**/*.test.ts', 'sandbox/**/*.test.ts'],
      environment: 'happy-dom',
      restoreMocks: true,
      // The time zone of the network's members, so that dates read the same on every machine.
      env: { TZ: 'Europe/London' },
    },
  }),
)
