/*
 * Runs sectionsOf on one small export and compares the cells of its rows. Both tests share the
 * records, which leave out many fields and whole lists, so the expected rows also show what
 * becomes of missing values.
 */
import { expect, it } from 'vitest'
import type { ExportedData } from '@/records/export'
import { sectionsOf } from './dataSections'

const data = {
  phone: '',
  Notifications: null,
  logins: ['Native', 'Link', 'Google'].map((type, id) => ({ id, type })),
  emails: [
    { id: 1, email: 'mel@a.test', preferred: true, validated: '2024-03-05T12:00:00Z' },
    { id: 2, email: 'old@a.test' },
    { id: 3, email: 'mel-5@network.test', ourdomain: true },
  ],
  memberships: [-1, 0, 1, 24].map((emailfrequency, id) => ({
    id,
    namedisplay: 'Ashcombe',
    mysettings: { emailfrequency, eventsallowed: 1 as const },
  })),
  newsfeed: [{ id: 8, message: 'Thanks! \\u{1f600}' }],
  comments: [{ id: 4, userid: 7, email: 'x@a.test', user2: 'Kind', user11: 'Late' }],
  bans: [{ date: '2024-03-05T12:00:00Z', group: 'Birchley', email: 'y@a.test' }],
} as Partial<ExportedData> as ExportedData

/**
 * Takes the first section with the title, so Notifications would give the settings, not the list
 * of clicks. Undefined means that there is no such section or that it has no rows; an empty array
 * means an empty list.
 */
const rowsOf = (title: string, mod = false) =>
  sectionsOf(data, mod)
    .find((section) => section.title === title)
    ?.rows?.map(({ cells }) => cells)

it('turns the exported records into text', () => {
  expect(rowsOf('Logins')?.map(([, type]) => type)).toEqual([
    'Email / password',
    'Email link / password',
    'Google',
  ])
  // The address with ourdomain set is dropped. The other two have no added date, which leaves the
  // bare 'added '.
  expect(rowsOf('Email addresses')).toEqual([
    ['mel@a.test', 'added ', 'validated 5th March, 2024', '(preferred email)'],
    ['old@a.test', 'added ', 'not validated'],
  ])
  expect(rowsOf('Memberships')?.map(([, frequency]) => frequency)).toEqual([
    'Immediately',
    'Never',
    '1 hour',
    '24 hours',
  ])
  expect(rowsOf('Memberships')?.[0]!.slice(2)).toEqual(['Community Event mails On', 'Volunteering mails Off'])
  expect(rowsOf('ZizuVivo')?.[0]).toContain('Thanks! 😀')
})

it('adds the moderator sections for moderators, and treats a missing list as empty', () => {
  // user2 and user11 end up one space apart, as the empty fields between them are filtered out
  // before the join.
  expect(rowsOf('Notes on users', true)).toEqual([['', '#7 x@a.test', 'Kind Late']])
  expect(rowsOf('Bans', true)).toEqual([['5th March, 2024', 'Birchley', 'y@a.test']])
  expect(rowsOf('ZizuVivo Loves', true)).toEqual([])

  const titles = sectionsOf(data, false).map(({ title }) => title)
  for (const title of ['Alerts', 'Bans', 'Spammers', 'Notes on users', 'Gift Aid', 'Phone number']) {
    expect(titles).not.toContain(title)
  }
})
