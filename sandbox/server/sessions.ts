/*
 * Opens, recognises and ends sign-in sessions. `openSession` hands out an id, a random series and
 * a signature over both; `signedInBy` computes the signature again and compares, so there is no
 * list of open sessions. Only the ended series are remembered.
 */
import { createHmac } from 'node:crypto'
import type { IncomingHttpHeaders } from 'node:http'
import type { PersistentSession } from '../../src/records/user'
import { people, type Person } from '../data/people'

// Tokens are computed, not stored, so a restart of the sandbox signs nobody out.
const sign = (id: number, series: string) =>
  createHmac('sha256', 'sandbox').update(`${id} ${series}`).digest('hex')

const ended = new Set<string>()

export function openSession(person: Person) {
  const series = crypto.randomUUID()
  const persistent: PersistentSession = { id: person.id, series, token: sign(person.id, series) }
  return { persistent, session: Buffer.from(JSON.stringify(persistent)).toString('base64url') }
}

function sessionOf(headers: IncomingHttpHeaders): PersistentSession | undefined {
  const { authorization, 'x-velmo-php-session': id } = headers
  try {
    // This header goes first: if its JSON is malformed, the other header is not tried.
    if (authorization?.startsWith('Velmo ')) return JSON.parse(authorization.slice(6))
    if (id) return JSON.parse(Buffer.from(String(id), 'base64url').toString())
  } catch {
    // A malformed session counts as none.
  }
  return undefined
}

export function signedInBy(headers: IncomingHttpHeaders): Person | undefined {
  const session = sessionOf(headers)
  if (!session || ended.has(session.series) || session.token !== sign(session.id, session.series))
    return undefined
  return people.get(session.id)
}

export function endSession(headers: IncomingHttpHeaders) {
  const session = sessionOf(headers)
  // Ends this one series; the person's other sessions have their own and go on.
  if (session) ended.add(session.series)
}
