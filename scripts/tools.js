// What the commands share. It runs before anything is installed, so it needs nothing but Node.js.
import { execFileSync, spawnSync } from 'node:child_process'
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

export function install() {
  if (lastChange('node_modules/.package-lock.json') < lastChange('package-lock.json')) {
    run('npm', 'ci', '--no-audit', '--no-fund')
  }
}

const SOURCES = [
  'src',
  'public',
  'index.html',
  'vite.config.ts',
  'package.json',
  'package-lock.json',
  '.env.local',
]

/** Builds, unless the last build has all there is. */
export function buildIfChanged() {
  if (Math.max(...SOURCES.map(lastChange)) > lastChange('dist/index.html')) run('npx', 'vite', 'build')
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
