import type { Plugin } from 'vite'

/** Tests and `npm start` must not reach a real server, so their modes ignore the settings of this machine. */
export const sampleSettings: Plugin = {
  name: 'sample-settings',
  config(_, { mode }) {
    if (!['sample', 'controls', 'test'].includes(mode)) return
    for (const name in process.env) if (name.startsWith('TENDRIX_')) delete process.env[name]
    return { envDir: false }
  },
}
