/*
 * Looks a lower-cased domain up in a fixed table and answers with one suggested correction or
 * none.
 */
import { open, resource } from '../server/server'

const TYPOS: Record<string, string> = {
  'exmaple.com': 'example.com',
  'sandbox.tset': 'sandbox.test',
  'sandbx.test': 'sandbox.test',
}

resource('/domains', {
  GET: open((call) => {
    const meant = TYPOS[call.text('domain').toLowerCase()]
    return { suggestions: meant ? [meant] : [] }
  }),
})
