/*
 * Resolves a Vite config with the `sampleSettings` plugin in several modes and checks which
 * settings get through. One setting comes from an `.env.local` in a temporary folder, the other
 * from the environment, so both sources are covered. Only `production` takes them.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { resolveConfig } from 'vite'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { sampleSettings } from '../sampleSettings'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'settings-'))
  writeFileSync(join(folder, '.env.local'), 'TENDRIX_API_HOST=https://real.test')
  vi.stubEnv('TENDRIX_SITE', 'https://site.test')
})
afterEach(() => {
  rmSync(folder, { recursive: true })
  vi.unstubAllEnvs()
})

it.each([
  ['production', { TENDRIX_API_HOST: 'https://real.test', TENDRIX_SITE: 'https://site.test' }],
  ['sample', {}],
  ['controls', {}],
  ['test', {}],
])('the mode %s takes these settings from the machine: %j', async (mode, expected) => {
  const plugins = [sampleSettings]
  const { env } = await resolveConfig(
    { mode, plugins, configFile: false, envDir: folder, envPrefix: 'TENDRIX_' },
    'build',
  )
  // Vite adds entries of its own to `env`, such as `MODE`, which don't count here.
  const settings = Object.entries(env).filter(([name]) => name.startsWith('TENDRIX_'))
  expect(Object.fromEntries(settings)).toEqual(expected)
})
