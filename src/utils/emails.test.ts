/*
 * Checks which of somebody's addresses is shown, and that a mail link carries one address and
 * nothing more.
 */
import { expect, it } from 'vitest'
import type { UserEmail } from '@/records/user'
import { addresseeOf, mailto, ownEmail } from './emails'

const address = (email: string, more: Partial<UserEmail> = {}) => ({ id: 1, email, ...more })
/**
 * It is preferred as well, so the cases show that the own domain is ruled out before preference
 * counts.
 */
const ours = address('ours', { ourdomain: true, preferred: true })

it.each([
  ['the preferred address', [ours, address('a'), address('b', { preferred: true })], 'b'],
  ['the last of several', [address('a', { preferred: 1 }), address('b', { preferred: 1 })], 'b'],
  ['the first without one', [ours, address('a'), address('b')], 'a'],
  ["none of the network's own", [ours], undefined],
  ['nothing without addresses', undefined, undefined],
  ['nothing when the server sends null', null, undefined],
])('shows moderators %s', (_, emails, shown) => {
  expect(ownEmail(emails)).toBe(shown)
})

it.each(['jo@a.test', 'r&d+100%@a.test', 'jo@a.test?bcc=spy@b.test&body=Hello#top', 'jo@a.test%3Fcc=spy'])(
  'links to %s as an address and nothing more',
  (email) => {
    // The subject must stay the only query. An address with "%3F" is written as "%253F", so
    // decoding it once gives back "%3F" and not a question mark.
    const link = new URL(`${mailto(email)}?subject=Hello`)
    expect(decodeURIComponent(link.pathname)).toBe(email)
    expect(link.search).toBe('?subject=Hello')
    expect(addresseeOf(link.href)).toBe(email)
  },
)
