import { existsSync } from 'node:fs'
import { homedir } from 'node:os'
import { delimiter, join } from 'node:path'
import { chromium } from '@playwright/test'
import { attempt, buildSample } from '../../scripts/tools.js'

const { env } = process

/** Where Chromium and Chrome are on Linux, on macOS and on Windows. The one without windows is the quickest. */
const PLACES = [
  ...['chromium-headless-shell', 'chromium', 'google-chrome', 'chrome'].flatMap((name) =>
    (env.PATH ?? '').split(delimiter).map((folder) => join(folder, name)),
  ),
  ...['Google Chrome', 'Chromium'].flatMap((name) =>
    ['/', homedir()].map((folder) => join(folder, `Applications/${name}.app/Contents/MacOS/${name}`)),
  ),
  ...[env.PROGRAMFILES, env['PROGRAMFILES(X86)'], env.LOCALAPPDATA].map((folder) =>
    join(folder ?? '', 'Google/Chrome/Application/chrome.exe'),
  ),
  chromium.executablePath(),
]
const findBrowser = () => PLACES.find((program) => existsSync(program))

function installBrowser() {
  attempt('npx', 'playwright', 'install', '--no-shell', 'chromium')
  if (process.getuid?.() !== 0 || !existsSync('/etc/debian_version')) return
  if (findBrowser()) attempt('npx', 'playwright', 'install-deps', 'chromium')
  else if (attempt('apt-get', 'update', '-qq')) {
    // On a new machine another installation may still be running.
    attempt('apt-get', 'install', '-y', '-qq', '-o', 'DPkg::Lock::Timeout=300', 'chromium-headless-shell')
  }
}

/** Before the first test, builds the app as it is now and names the browser in `CHROMIUM`. */
export default function setUp() {
  buildSample()
  if (!env.CHROMIUM && !findBrowser()) installBrowser()
  const browser = env.CHROMIUM || findBrowser()
  if (!browser) throw new Error('The tests need Chromium: install it, or name its program in CHROMIUM.')
  env.CHROMIUM = browser
}
