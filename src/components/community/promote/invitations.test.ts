/*
 * Checks how phone numbers are brought to one form and which links invitationsFor builds from a
 * contact. The expected links show the escaping of the invitation and of the mail address.
 */
import { expect, it } from 'vitest'
import { internationalNumber, invitationsFor } from './invitations'

// "(0)" becomes "0" at the start and vanishes elsewhere. A leading 0 turns into +44 only before a
// digit from 1 to 9, so "0044…" and a lone "0" stay as they are.
it.each([
  ['01632 960001', '+441632960001'],
  ['(01632) 960001', '+441632960001'],
  ['+44 (0)1632 960001', '+441632960001'],
  ['(0)1632-960001', '+441632960001'],
  ['0044 1632 960001', '00441632960001'],
  ['0', '0'],
])('writes %s as %s', (written, number) => {
  expect(internationalNumber(written)).toBe(number)
})

it('offers each number once, under its first name, and leaves out mail without an address', () => {
  // The first two come to the same number, and "ask Jo" has no digits, so it ends up empty and is
  // dropped.
  const phoneNumbers = [
    { type: 'mobile', value: '01632 960001' },
    { type: 'work', value: '+441632960001' },
    { value: 'ask Jo' },
  ]
  const channels = invitationsFor({ displayName: 'Sam', phoneNumbers, emails: [] }, 'Tea & cake?')
  expect(channels.map(({ links }) => links.map(({ name, href }) => [name, href]))).toEqual([
    [['Sam mobile', 'whatsapp://send?phone=+441632960001&text=Tea%20%26%20cake%3F']],
    [['Sam mobile', 'sms://+441632960001;?&body=Tea%20%26%20cake%3F']],
  ])
})

it('keeps a mail address from adding fields to the link', () => {
  // Without phone numbers the two phone channels are filtered out, so mail comes first.
  const [mail] = invitationsFor({ phoneNumbers: [], emails: [{ type: 'home', value: 'a@b.test?cc=c' }] }, '')
  expect(mail!.links).toMatchObject([
    { name: '', href: 'mailto:a@b.test%3Fcc=c?subject=Have you tried Trovana%3F&body=' },
  ])
})
