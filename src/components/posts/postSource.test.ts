/*
 * Checks the words for how and from where a post was sent, including the fallbacks when the header
 * or the address is missing.
 */
import { expect, it } from 'vitest'
import { originOf, sourceOf } from './postSource'

it.each([
  [{ source: 'Email', fromaddr: 'lou-g1@partner.example.test' }, 'TrashNothing'],
  [{ source: 'Email', fromaddr: 'lou@example.test' }, 'Email'],
  [{ source: 'Platform', sourceheader: 'Trovana App' }, 'Trovana Mobile App'],
  [{ source: 'Platform' }, 'Trovana website'],
])('%o came by %s', (post, source) => expect(sourceOf(post)).toBe(source))

// Sixteen characters still count as an address; seventeen make it a hash.
it.each([
  ['1234567890123456', 'from IP address 1234567890123456'],
  ['12345678901234567', 'from IP hash 12345678901234567'],
  [null, 'IP unavailable.'],
])('%s: %s', (fromip, words) => expect(originOf({ fromip })).toBe(words))
