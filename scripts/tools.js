// What the commands share. It runs before anything is installed, so it needs nothing but Node.js.
import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, readdirSync, statSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))

const age = (path) => (existsSync(path) ? statSync(path).mtimeMs : 0)

export function run(command, ...args) {
  const { status } = spawnSync(command, args, { cwd: root, stdio: 'inherit' })
  if (status !== 0) process.exit(status ?? 1)
}

export function install() {
  const installed = age(join(root, 'node_modules/.package-lock.json'))
  if (installed < age(join(root, 'package-lock.json'))) run('npm', 'ci', '--no-audit', '--no-fund')
}

const newest = (path) =>
  statSync(path).isDirectory()
    ? Math.max(0, ...readdirSync(path).map((name) => newest(join(path, name))))
    : age(path)

/** Builds, unless the last build has all there is. */
export function buildIfChanged() {
  const sources = ['src', 'public', 'index.html', 'vite.config.ts', 'package-lock.json'].map((name) =>
    join(root, name),
  )
  if (Math.max(...sources.map(newest)) > age(join(root, 'dist/index.html'))) run('npx', 'vite', 'build')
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
