/*
 * Covers the text helpers for chat messages: tidying, cutting into pieces and spotting foreign
 * numbers.
 */
import { expect, it } from 'vitest'
import { cutAtEmails, cutAtLinks, displayText, hasForeignNumber } from './text'

it('keeps one empty line between paragraphs, and decodes emoji', () => {
  expect(displayText('\n a\r\n\r\n\r\n\r\nb\r\nc \\u{1f44d} ')).toBe('a\n\nb\nc 👍')
})

it('cuts a text at its links or mail addresses without losing any of it', () => {
  // Plain text and matches alternate, so matches sit at odd positions.
  expect(cutAtLinks('See https://www.a.test/x?y=1 <b>now')).toEqual([
    'See ',
    'https://www.a.test/x?y=1',
    ' <b>now',
  ])
  // Empty strings keep that alternation where a match starts or ends the text, or touches another.
  expect(cutAtEmails('lou@a.test or LOU@A.TEST')).toEqual(['', 'lou@a.test', ' or ', 'LOU@A.TEST', ''])
  expect(cutAtEmails('lou@a.test/jo@b.test')).toEqual(['', 'lou@a.test', '', '/jo@b.test', ''])
})

// A plus sign alone isn't enough: the time offset +01:00 doesn't count, nor does a bare +33 at the
// end.
it.each([
  ['+33 6 12', true],
  ['+44 20', false],
  ['ends with +33', false],
  ['+44 20 or +33 6', false],
  ['10:00+01:00', false],
])('whether %s holds a foreign number', (text, foreign) => expect(hasForeignNumber(text)).toBe(foreign))
