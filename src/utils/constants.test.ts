/*
 * Pins down what the shared patterns for subjects, mail addresses and links match, and what they
 * leave alone.
 */
import { expect, it } from 'vitest'
import { EMAIL_REGEX, SUBJECT_REGEX, URL_REGEX } from './constants'

it.each([
  ['OFFER: Chair (Leeds LS1)', 'OFFER', ' Chair ', 'Leeds LS1'],
  ['WANTED: Cot (for baby) (Leeds)', 'WANTED', ' Cot (for baby) ', 'Leeds'],
  ['Re: OFFER: Table (York)', 'Re', ' OFFER: Table ', 'York'],
  ['Sad :) OFFER: Table (York) :(', 'Sad :) OFFER', ' Table ', 'York'],
  ['Re: OFFER:\nTable (York)', 'Re: OFFER', '\nTable ', 'York'],
])('splits the subject %s', (subject, ...parts) => {
  // The first element is the whole match, so it is cut off. The parts keep their outer spaces and
  // line breaks, so callers must trim them.
  expect(subject.match(SUBJECT_REGEX)?.slice(1)).toEqual(parts)
})

it.each(['Chair (Leeds)', 'OFFER: Chair', 'OFFER:)'])('finds no parts in %s', (subject) => {
  expect(SUBJECT_REGEX.test(subject)).toBe(false)
})

it('finds a mail address without the full stop behind it', () => {
  expect('Write to jo.bloggs@mail.example.com.'.match(EMAIL_REGEX)?.[0]).toBe('jo.bloggs@mail.example.com')
  expect(EMAIL_REGEX.test('jo@localhost')).toBe(false)
})

it('finds every link with its whole query, and none with another scheme', () => {
  const text = 'See https://example.com/a?b=1&c=2, http://www.example.org and ftp://example.net'
  // `match` lists all links only while the pattern has the global flag; without it, the result
  // would be the first link and its groups.
  expect(text.match(URL_REGEX)).toEqual(['https://example.com/a?b=1&c=2', 'http://www.example.org'])
})
