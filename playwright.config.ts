import { defineConfig, devices } from '@playwright/test'

// The address bar's pop-ups and a spare process cost each test most of a second. Chromium takes only the last list
// that it is given, so the rest repeats what matters of Playwright's own.
const DISABLED_FEATURES = [
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'WebUIOmniboxFullPopup',
  'SpareRendererForSitePerProcess',
  'AimEnabled',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable',
  'HttpsUpgrades',
  'LensOverlay',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'PreconnectToSearch',
  'ThirdPartyStoragePartitioning',
]

// The time zone and the language of the network's members, for the tests themselves and for the server that they start.
process.env.TZ = 'Europe/London'
process.env.LC_ALL = 'en_GB.UTF-8'

const launchOptions = {
  // Named by the set-up.
  executablePath: process.env.CHROMIUM,
  args: [
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-sync',
    '--disable-gpu',
    `--disable-features=${DISABLED_FEATURES.join()}`,
  ],
}

export default defineConfig({
  globalSetup: './tests/helpers/setUp.ts',
  fullyParallel: true,
  workers: '75%',
  forbidOnly: !!process.env.CI,
  timeout: 60_000,
  expect: { timeout: 10_000 },
  reporter: 'line',
  use: {
    ...devices['Desktop Chrome'],
    viewport: { width: 390, height: 844 },
    timezoneId: process.env.TZ,
    launchOptions,
    screenshot: 'only-on-failure',
  },
  projects: [
    {
      name: 'browser',
      testDir: 'tests',
      testIgnore: 'bench/**',
      use: {
        contextOptions: { reducedMotion: 'reduce' },
        // The tests of a worker share a tab, which saves a sixth of the time. Between them its storage is cleared, but
        // neither its history nor its permissions: files of tests that need a new tab set this to false.
        reuseContext: true,
        // Each test loads the app anew, so optimised code costs more time than it saves.
        launchOptions: { ...launchOptions, args: [...launchOptions.args, '--js-flags=--no-opt,--no-maglev'] },
      },
    },
    // Benchmarks run one at a time, so that they don't slow each other down.
    { name: 'bench', testDir: 'tests/bench', workers: 1, fullyParallel: false },
  ],
})
