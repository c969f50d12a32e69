// Helpers of the scripts. They run before anything is installed, so they use only Node.js.
import { execFileSync, spawn, spawnSync } from 'node:child_process'
import { existsSync, readdirSync, statSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))

/** When a file, or anything in a folder, last changed; 0 where there is none. */
function lastChange(name) {
  const path = join(root, name)
  if (!existsSync(path)) return 0
  const stats = statSync(path)
  const inside = stats.isDirectory() ? readdirSync(path).map((entry) => lastChange(join(name, entry))) : []
  return Math.max(stats.mtimeMs, ...inside)
}

export function run(command, ...args) {
  const { status } = spawnSync(command, args, { cwd: root, stdio: 'inherit' })
  if (status !== 0) process.exit(status ?? 1)
}

/** Runs a command in the background; resolves to whether it succeeded, and to all that it printed. */
export function capture(command, ...args) {
  const child = spawn(command, args, { cwd: root, stdio: ['ignore', 'pipe', 'pipe'] })
  let output = ''
  for (const stream of [child.stdout, child.stderr]) {
    stream.setEncoding('utf8').on('data', (text) => (output += text))
  }
  return new Promise((resolve) => {
    child.on('error', (error) => resolve({ ok: false, output: error.message }))
    child.on('close', (status) => resolve({ ok: status === 0, output }))
  })
}

export function install() {
  if (lastChange('node_modules/.package-lock.json') < lastChange('package-lock.json')) {
    console.log('Installing the dependencies…')
    run('npm', 'ci', '--no-audit', '--no-fund', '--loglevel=error')
  }
}

const SOURCES = ['src', 'public', 'index.html', 'vite.config.ts', 'package.json', 'package-lock.json']

/** Builds the app for the sample network if a source is newer than the last such build. */
export function buildSample() {
  if (Math.max(...SOURCES.map(lastChange)) > lastChange('dist-sample/index.html')) {
    console.log('Building the app…')
    run('npx', 'vite', 'build', '--mode', 'sample', '--logLevel', 'error')
  }
}

const onPath = (name) =>
  process.env.PATH.split(delimiter)
    .map((folder) => join(folder, name))
    .find((program) => existsSync(program))

const find = () => process.env.CHROMIUM || ['chromium', 'google-chrome', 'chrome'].map(onPath).find(Boolean)

/** The browser for the browser tests. On a Debian system, root may install it. */
export function chromium() {
  if (!find() && process.getuid?.() === 0 && existsSync('/etc/debian_version')) {
    execFileSync('apt-get', ['update', '-qq'], { stdio: 'inherit' })
    execFileSync('apt-get', ['install', '-y', '-qq', 'chromium'], { stdio: ['ignore', 'ignore', 'inherit'] })
  }
  const program = find()
  if (program) return program
  console.error('The browser tests need Chromium: install it, or name its program in CHROMIUM.')
  process.exit(1)
}
