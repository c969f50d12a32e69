import Papa from 'papaparse'
import type { Member } from '@/records/member'
import { NOTE_LINES } from '@/utils/constants'

const otherEmails = ({ email, otheremails }: Member) =>
  (otheremails ?? []).map((other) => other.email).filter((other) => other !== email)

const noteLines = ({ comments }: Member) =>
  (comments ?? []).flatMap((note) => NOTE_LINES.flatMap((line) => note[line] || []))

const COLUMNS: Record<string, (member: Member) => unknown> = {
  Id: (member) => member.userid,
  Name: (member) => member.displayname,
  Email: (member) => member.email,
  Joined: (member) => member.joined,
  'Last Active': (member) => member.lastaccess,
  Role: (member) => member.role,
  'Other Emails': (member) => otherEmails(member).join(', '),
  Settings: (member) => member.settings && JSON.stringify(member.settings),
  'Posting Status': (member) => member.ourpostingstatus,
  Bouncing: (member) => member.bouncing,
  MicroVolunteering: (member) => member.trustlevel,
  Comments: (member) => noteLines(member).join('; '),
}

// A spreadsheet would run such a text as a formula, so it gets an apostrophe in front.
const FORMULA = /^[=+\-@\t\r]/

// Spreadsheets may also divide a line at other characters than a comma, but not within quotation marks.
const FORMULA_INSIDE = /[;|\t] *[=+\-@]/

export const rowOf = (member: Member) => Object.values(COLUMNS).map((valueOf) => valueOf(member))

export function membersCsv(rows: unknown[][]) {
  const quotes = (value: unknown) => FORMULA_INSIDE.test(String(value))
  const options = { newline: '\n', escapeFormulae: FORMULA, quotes }
  return `${Papa.unparse({ fields: Object.keys(COLUMNS), data: rows }, options)}\n`
}
