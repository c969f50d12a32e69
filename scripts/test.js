// Runs every check that a change must pass, side by side. Arguments choose some: `npm test -- lint unit`.
import { stripVTControlCharacters } from 'node:util'
import { capture, install } from './tools.js'

const CHECKS = {
  format: { command: 'npx prettier --check --log-level warn .' },
  lint: { command: 'npx eslint . --max-warnings 0' },
  unused: { command: 'npx knip --no-config-hints' },
  unit: { command: 'npx vitest run --silent=passed-only --maxWorkers=50%', summary: /^ +Tests +(.+)/m },
  build: { command: 'npx vite build --mode sample --logLevel error' },
  // The build writes the types of the routes.
  types: { command: 'npx vue-tsc --noEmit', needs: 'build' },
  size: { command: 'node scripts/size.js', needs: 'build', summary: /: (.+)/ },
  browser: {
    command: 'npx playwright test --project=browser --reporter=dot --quiet --retries=2',
    needs: 'build',
    summary: /^ +(\d+ passed)/m,
  },
  // Only lists them, which fails if one of them can't start.
  bench: { command: 'npx playwright test --project=bench --list', needs: 'build' },
  oldest: {
    command: 'node scripts/oldest.js',
    needs: 'build',
    // Both use all that the machine has.
    after: 'browser',
    summary: /^ *(\d+ passed|not run: .+)/m,
  },
}

const chosen = process.argv.length > 2 ? process.argv.slice(2) : Object.keys(CHECKS)
if (!chosen.every((name) => name in CHECKS)) {
  console.error(`The checks are: ${Object.keys(CHECKS).join(', ')}`)
  process.exit(1)
}

const RETRIED = /^ {4}\[browser\] › (.+?) ─*$/gm

const secondsSince = (start) => `${Math.round((Date.now() - start) / 1000)} s`

/** Prints one line for a check that passes and all the output of one that fails. Resolves to whether it passed. */
async function runCheck(name) {
  const { command, needs, after, summary } = CHECKS[name]
  if (needs && !(await resultOf(needs))) {
    console.log(`- ${name.padEnd(8)} not run, because ${needs} failed`)
    return false
  }
  await results[after]
  const start = Date.now()
  const { ok, output } = await capture(...command.split(' '))
  const text = stripVTControlCharacters(output)
  const detail = ok ? (summary?.exec(text)?.[1] ?? '') : `${command}\n\n${output}`
  console.log(`${ok ? '✓' : '✗'} ${name.padEnd(8)} ${secondsSince(start).padStart(5)}  ${detail}`.trimEnd())
  // After a success, Playwright lists only these.
  if (ok) for (const [, test] of text.matchAll(RETRIED)) console.log(`  passed only when repeated: ${test}`)
  return ok
}

const results = {}
const resultOf = (name) => (results[name] ??= runCheck(name))

install()

console.log(`Checking: ${chosen.join(', ')}`)
const start = Date.now()
const passed = await Promise.all(chosen.map(resultOf))
const failed = chosen.filter((_, index) => !passed[index])
console.log(`\n${failed.length ? `Failed: ${failed.join(', ')}` : 'All passed'} (${secondsSince(start)})`)
process.exitCode = failed.length ? 1 : 0
