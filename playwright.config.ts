import { defineConfig, devices } from '@playwright/test'
import { chromium } from './scripts/tools.js'

export default defineConfig({
  fullyParallel: true,
  forbidOnly: !!process.env.CI,
  // A shared machine may pause in the middle of a test.
  retries: process.env.CI ? 2 : 0,
  timeout: 60_000,
  expect: { timeout: 10_000 },
  reporter: 'line',
  use: {
    ...devices['Desktop Chrome'],
    viewport: { width: 390, height: 844 },
    timezoneId: 'Europe/London',
    launchOptions: {
      executablePath: chromium(),
      args: ['--disable-background-networking', '--disable-component-update', '--disable-sync'],
    },
    trace: 'retain-on-failure',
  },
  projects: [
    { name: 'browser', testDir: 'tests', testIgnore: 'bench/**' },
    // Figures that a slower or busier machine would spoil: one at a time, and only when asked for.
    { name: 'bench', testDir: 'tests/bench', workers: 1, fullyParallel: false, use: { trace: 'off' } },
  ],
})
