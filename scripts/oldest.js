// Runs the tests of what old browsers do differently in the oldest Chromium that the app supports. The package with it
// is large and only for Linux, so it is fetched when it is needed, and the check says so where it can't run.
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { brotliDecompressSync } from 'node:zlib'
import { chromium } from '@playwright/test'
import { capture, root, run } from './tools.js'

const PACKAGE = '@sparticuz/chromium@111.0.0'
const SHA256 = '47a33f561ca068c644efe3507d86d4bd5a15d8576c31fef5e660d2d4d4d4a3dd'
const TESTS = ['session', 'connection', 'newVersion', 'photos', 'typed']

const folder = join(root, 'node_modules/.cache/oldest')
const program = join(folder, 'chromium')

function skip(reason) {
  console.log(`not run: ${reason}`)
  process.exit()
}

async function fetchBrowser() {
  const options = ['--prefix', folder, '--no-save', '--ignore-scripts', '--no-audit', '--fetch-retries=1']
  const { ok } = await capture('npm', 'install', ...options, PACKAGE)
  if (!ok) skip(`${PACKAGE} can't be fetched`)
  const packed = readFileSync(join(folder, 'node_modules/@sparticuz/chromium/bin/chromium.br'))
  if (createHash('sha256').update(packed).digest('hex') !== SHA256) throw new Error(`${PACKAGE} has changed`)
  // Named last, so that an interrupted run leaves no half of it.
  writeFileSync(`${program}.part`, brotliDecompressSync(packed), { mode: 0o755 })
  renameSync(`${program}.part`, program)
}

if (process.platform !== 'linux' || process.arch !== 'x64')
  skip('there is such a browser only for Linux on x64')
if (!existsSync(program)) await fetchBrowser()
try {
  await (await chromium.launch({ executablePath: program })).close()
} catch {
  skip(`${PACKAGE} doesn't start here`)
}

process.env.CHROMIUM = program
const files = TESTS.map((name) => `tests/${name}.spec.ts`)
const options = [
  '--project=browser',
  '--reporter=dot',
  '--quiet',
  '--retries=2',
  '--output=test-results/oldest',
]
run('npx', 'playwright', 'test', ...options, ...files)
