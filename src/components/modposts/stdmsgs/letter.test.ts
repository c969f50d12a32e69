/*
 * Composes letters from one sample post, or from a member, and compares the finished text. The
 * sample holds traps: a poster whose name looks like a variable, a link in capitals, and one offer
 * that is too old to be recent. Each test varies the standard message and overrides parts of the
 * occasion where it needs to.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import type { MyGroup } from '@/records/group'
import type { Member } from '@/records/member'
import type { Message } from '@/records/message'
import { composeBody, composeItem, composeSubject, warningOf, type Occasion } from './letter'

const message = {
  subject: 'OFFER: BIG SOFA (Leeds)',
  textbody: 'COLLECT SOON.\nI AM AT HTTP://Example.com/Sofa',
  item: { name: 'BIG SOFA' },
  fromaddr: 'jo@example.com',
  fromuser: {
    id: 5,
    displayname: 'Jo $myname',
    messagehistory: [
      { type: 'Offer', subject: 'Chair', arrival: '2024-03-05T15:07:00', daysago: 3 },
      { type: 'Offer', subject: 'Old', arrival: '2023-03-05T15:07:00', daysago: 300 },
    ],
  },
} as Message
const group = { namedisplay: 'Leeds Trovana' } as MyGroup
/**
 * Later properties win, so a test can replace the post, or take it away with an undefined message.
 */
const about = (stdmsg: Occasion['stdmsg'], more: Partial<Occasion> = {}): Occasion => ({
  stdmsg,
  message,
  group,
  myname: 'Mo',
  ...more,
})

it.each([
  [{ action: 'Leave' }, 'Re: OFFER: BIG SOFA (Leeds)'],
  [{ action: 'Reject', subjpref: 'Rejected' }, 'Rejected: OFFER: BIG SOFA (Leeds)'],
  [{ action: 'Edit' }, 'OFFER: BIG SOFA (Leeds)'],
  [{ action: 'Edit', edittext: 'Correct Case' }, 'OFFER: big sofa (Leeds)'],
  [{ action: 'Leave', edittext: 'Correct Case' }, 'Re: OFFER: big sofa (Leeds)'],
] as const)('composes the subject of %j', (stdmsg, subject) => {
  expect(composeSubject(about(stdmsg))).toBe(subject)
  // Correcting the case must work on a copy, since the cases share this one post.
  expect(message.item?.name).toBe('BIG SOFA')
})

it('quotes the post, puts the standard text where it belongs, and leaves addresses as they are', () => {
  // The poster's name brings "$myname" into the text. It has to stay, although the occasion has a
  // value for that variable.
  const stdmsg = { action: 'Leave', body: 'Hello $membername of $groupname.', insert: 'Top' } as const
  expect(composeBody(about(stdmsg))).toBe(
    'Hello Jo $myname of Leeds Trovana.\n\n> COLLECT SOON.\n> I AM AT HTTP://Example.com/Sofa',
  )
  // An edit starts from the post's own text, so there are no quotation marks.
  expect(composeBody(about({ action: 'Edit', edittext: 'Correct Case' }))).toBe(
    'Collect soon.\nI am at HTTP://Example.com/Sofa',
  )
})

it('shows emoji as people see them', () => {
  const lamp = {
    subject: 'OFFER: Lamp \\u{1F4A1}',
    textbody: 'Bright \\u{1f4a1}',
    item: { name: 'Lamp \\u{1f4a1}' },
  }
  const occasion = about({ action: 'Leave' }, { message: { ...message, ...lamp } })
  expect(composeSubject(occasion)).toBe('Re: OFFER: Lamp 💡')
  expect(composeBody(occasion)).toBe('> Bright 💡')
  expect(composeItem(occasion)).toBe('Lamp 💡')
})

it('lists recent posts, and leaves unknown variables unchanged', () => {
  // The clock decides which offers are recent: the chair is 3 days old at this time, the other
  // about a year. Without fake timers this replaces just the date, and the real one is restored
  // afterwards.
  vi.setSystemTime('2024-03-08T16:00:00')
  onTestFinished(() => void vi.useRealTimers())
  // "$NumRecentOffer" is found despite its capitals, but "$GROUPNAME" isn't. "$memberreason" has a
  // value only when a member is written to.
  const body = '$NumRecentOffer: $recentoffer$memberreason $GROUPNAME'
  expect(composeBody(about({ action: 'Leave', body }, { message: { ...message, textbody: '' } }))).toBe(
    '1: Mar 5, 2024 3:07 PM - Chair\n$memberreason $GROUPNAME',
  )
})

it('writes to a member without quoting anything', () => {
  const member = { displayname: 'Jo', email: 'jo@example.com', joincomment: 'Moving house' } as Member
  const occasion = about(
    { action: 'Leave Approved Member', body: '$memberid: $memberreason' },
    { message: undefined, member },
  )
  expect(composeSubject(occasion)).toBe('Re:')
  expect(composeBody(occasion)).toBe('jo: Moving house')
})

it.each([
  ['Write to jo@yahoo.com', undefined],
  ['See Yahoo', /Yahoo Groups/],
  ['Cross Quill at http://x.test', /https/],
])('warns of outdated words: %s', (body, warning) => {
  if (warning) expect(warningOf(body)).toMatch(warning)
  else expect(warningOf(body)).toBeUndefined()
})
