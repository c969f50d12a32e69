/*
 * Checks the member export mostly by parsing the text again, so that what counts is what a reader
 * of the file gets. Only the quotation marks and the empty file are compared as raw text, because
 * parsing would hide them.
 */
import Papa from 'papaparse'
import { expect, it } from 'vitest'
import type { Member } from '@/records/member'
import { membersCsv, rowOf } from './membersCsv'

const readBack = (member: object) =>
  Papa.parse(membersCsv([rowOf(member as Member)]), { header: true, skipEmptyLines: true }).data[0]

it('writes other addresses, settings and notes so that they read back', () => {
  // The member's own address is left out of the other emails, and empty note lines and empty notes
  // leave no stray separators.
  const member = {
    email: 'a@example.test',
    otheremails: ['a', 'b', 'c'].map((name) => ({ email: `${name}@example.test` })),
    settings: { simple: true, note: 'x' },
    comments: [{ user1: 'One', user2: '', user3: 'Two\nlines' }, {}, { user11: 'Three' }],
    trustlevel: null,
  }
  expect(readBack(member)).toMatchObject({
    'Other Emails': 'b@example.test, c@example.test',
    Settings: '{"simple":true,"note":"x"}',
    Comments: 'One; Two\nlines; Three',
    MicroVolunteering: '',
  })
})

it.each(['=1+1', '+44', '-2', '@sum', '=A1\nB'])('keeps %j from running as a formula', (displayname) => {
  expect(readBack({ displayname })).toMatchObject({ Name: `'${displayname}` })
})

it('quotes a name with a formula behind what a spreadsheet may take for a separator, and no plain one', () => {
  // Both names hold a semicolon, but only in the second does a formula sign follow it, so only
  // that one is quoted.
  const rows = ['Sam; Jo', 'Sam;=1+1'].map((displayname) => rowOf({ userid: 5, displayname } as Member))
  expect(membersCsv(rows)).toContain(`\n5,Sam; Jo,,,,,,,,,,\n5,"Sam;=1+1",,,,,,,,,,\n`)
})

it('writes the header and an empty line for a community without members', () => {
  expect(membersCsv([])).toMatch(/^Id,Name,.*,Comments\n\n$/)
})
