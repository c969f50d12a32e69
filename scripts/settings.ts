import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { loadEnv, type Plugin } from 'vite'

const root = fileURLToPath(new URL('..', import.meta.url))

/** `npm start` and all tests use these modes, which must not reach a real server. */
const SAMPLE_MODES = ['sample', 'controls', 'test']

/** The names of all settings, without their prefix. Those that may stay empty are commented out in the file. */
const example = [...readFileSync(`${root}.env.example`, 'utf8').matchAll(/^(# )?TENDRIX_(\w+)=/gm)]
export const SETTINGS = example.map(([, , name]) => name!)
const NEEDED = example.flatMap(([, optional, name]) => (optional ? [] : name!))

const ORIGIN = {
  form: /^https?:\/\/[^/]+$/,
  like: 'must look like https://example.org, with nothing after the host',
}
const HOST = { form: /^[^/]+$/, like: 'must look like www.example.org, with nothing around the host' }
const RULES: Record<string, { form: RegExp; like: string }> = {
  API_HOST: ORIGIN,
  SITE: ORIGIN,
  MEMBER_SITE: HOST,
  SHORT_LINK_HOST: HOST,
  MEETING: { form: /^(?!.*[?&]pwd=)/, like: 'must not hold a passcode, as everybody can read it in the app' },
}

function readSettings(mode: string, folder: string) {
  const env = loadEnv(mode, folder, 'TENDRIX_')
  const given = SETTINGS.flatMap((name) => {
    const value = env[`TENDRIX_${name}`]?.trim()
    return value ? [[name, value] as const] : []
  })
  for (const [name, value] of given) {
    const rule = RULES[name]
    if (rule && !rule.form.test(value)) throw new Error(`TENDRIX_${name} ${rule.like}. It is "${value}".`)
  }
  return Object.fromEntries(given)
}

/** Puts the settings into the app, and no other variable. A build for a real network lists which have no value. */
export function settings(folder = root): Plugin {
  let missing: string[] = []
  return {
    name: 'settings',
    config(_, { mode, command }) {
      const isSample = SAMPLE_MODES.includes(mode)
      const values = isSample ? {} : readSettings(mode, folder)
      const isReal = command === 'build' && !isSample
      if (isReal) missing = NEEDED.filter((name) => !values[name])
      return { define: { __SETTINGS__: JSON.stringify(values), __SAMPLE__: String(!isReal) } }
    },
    closeBundle() {
      if (missing.length) {
        console.warn(`\nThese settings have no value (see .env.example):\n${missing.join(' ')}\n`)
      }
    },
  }
}
