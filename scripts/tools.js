// Helpers of the scripts. They run before anything is installed, so they use only Node.js.
import { execSync, spawn, spawnSync } from 'node:child_process'
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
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

/** The arguments of `spawn`. Windows can't start `npx` without a shell, so Node.js runs the package's own script. */
function toSpawn(command, args) {
  if (command !== 'npx') return [command, args]
  const [name, ...rest] = args
  const folder = join(root, 'node_modules', name === 'cap' ? '@capacitor/cli' : name)
  const { bin } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  return [process.execPath, [join(folder, bin[name] ?? bin), ...rest]]
}

/** Runs a command to its end; returns whether it succeeded. */
export function attempt(command, ...args) {
  return spawnSync(...toSpawn(command, args), { cwd: root, stdio: 'inherit' }).status === 0
}

export function run(command, ...args) {
  if (!attempt(command, ...args)) process.exit(1)
}

/** Runs a command in the background; resolves to whether it succeeded, and to all that it printed. */
export function capture(command, ...args) {
  const child = spawn(...toSpawn(command, args), { cwd: root, stdio: ['ignore', 'pipe', 'pipe'] })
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
    execSync('npm ci --no-audit --no-fund --loglevel=error', { cwd: root, stdio: 'inherit' })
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
