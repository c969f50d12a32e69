/*
 * Compiles the app's theme and the whole of Bootstrap, and fails if a Vue template names a
 * Bootstrap class that the theme lacks.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { compile, compileString, type Options } from 'sass'
import { expect, it } from 'vitest'

const options: Options<'sync'> = { loadPaths: ['node_modules'], quietDeps: true, logger: { warn() {} } }
const classesIn = (css: string) => new Set(css.match(/(?<=\.)[a-z][\w-]*/g))

it('styles all classes of Bootstrap that templates name', () => {
  const theme = classesIn(compile('src/assets/theme.scss', options).css)
  const bootstrap = classesIn(compileString("@import 'bootstrap/scss/bootstrap'", options).css)
  // Bound classes match too: :class="open ? 'show' : ''" is split into open and show, and the
  // check against Bootstrap drops what isn't one of its classes.
  const missing = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.vue'))
    .flatMap((file) => [...readFileSync(`src/${file}`, 'utf8').matchAll(/class="([^"]+)"/g)])
    .flatMap(([, names]) => names!.split(/[^\w-]+/))
    .filter((name) => bootstrap.has(name) && !theme.has(name))
  expect(missing).toEqual([])
})
