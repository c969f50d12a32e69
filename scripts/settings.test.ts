// @vitest-environment node
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { resolveConfig } from 'vite'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { settings, SETTINGS } from './settings'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'settings-'))
  // SITE_SECRET carries the prefix but is missing from what the first test expects, so that test
  // also shows that a variable outside the known names is dropped.
  writeFileSync(join(folder, '.env.local'), 'TENDRIX_API_HOST=https://real.test\nTENDRIX_SITE_SECRET=hidden')
  // One setting comes from the file and one from the process, so both sources are covered.
  vi.stubEnv('TENDRIX_SITE', 'https://site.test')
})
afterEach(() => {
  rmSync(folder, { recursive: true })
  vi.unstubAllEnvs()
})

/**
 * Without `configFile: false` Vite would also load the project's own configuration.
 */
const resolve = (mode: string) =>
  resolveConfig({ mode, plugins: [settings(folder)], configFile: false, envDir: folder }, 'build')

it.each([
  ['production', { API_HOST: 'https://real.test', SITE: 'https://site.test' }, 'false'],
  ['sample', {}, 'true'],
  ['controls', {}, 'true'],
  ['test', {}, 'true'],
])('a build in the mode %s gets the known settings %j', async (mode, expected, sample) => {
  const { define, env } = await resolve(mode)
  expect(JSON.parse(define!.__SETTINGS__)).toEqual(expected)
  expect(define!.__SAMPLE__).toBe(sample)
  expect(JSON.stringify(env)).not.toContain('TENDRIX')
})

it.each([
  ['SITE', 'site.test'],
  ['API_HOST', 'https://site.test/api'],
  ['MEMBER_SITE', 'https://site.test'],
  ['MEETING', 'https://meeting.test/j/1?pwd=secret'],
])('refuses %s=%s', async (name, value) => {
  vi.stubEnv(`TENDRIX_${name}`, value)
  // The plugin checks values in its `config` hook, so a bad one already fails here, before
  // anything is built.
  await expect(resolve('production')).rejects.toThrow(`TENDRIX_${name} must`)
})

it('.env.example names what the app reads, and nothing else', () => {
  // Takes each quoted name in capitals that directly follows a parenthesis, as in `('SITE'`. A
  // name read at two places is listed twice and fails the comparison.
  const read = ['src/utils/settings.ts', 'src/components/info/links.ts'].flatMap((file) =>
    Array.from(readFileSync(file, 'utf8').matchAll(/\('([A-Z][A-Z\d_]+)'/g), ([, name]) => name!),
  )
  expect([...SETTINGS].sort()).toEqual(read.sort())
})
