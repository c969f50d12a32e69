/*
 * Runs parseBankList on short lists, mostly a valid header and rows with one cell altered, and
 * compares the donations or part of the error message.
 */
import { expect, test } from 'vitest'
import { parseBankList } from './parseBankList'

const HEADER = 'Date,Amt,"Name on Xero",ID / GA from Tendrix,email,"212 Reg, 213 One off",GA?,Ref'
const row = ({ date = '01/02/2024', amount = '5', id = 'GA 9' } = {}) =>
  `${date},${amount},"Nair, P",${id},p@example.test,213,Y,Ref`
const list = (...rows: string[]) => [HEADER, ...rows].join('\r\n')

test('reads quoted cells, the day before the month, and the id after its prefix', () => {
  // The blank lines around the list are trimmed before rows are counted, so the donation is on row
  // 2. Its ID cell loses 'ID:', and parseInt reads 25 from '25 / Y'.
  expect(parseBankList(`\n${list(row({ amount: '"1,250.00"', id: 'ID:25 / Y' }))}\n`)).toEqual({
    donations: [
      { date: '2024-02-01', amount: 1250, userid: 25, email: 'p@example.test', reference: 'Ref', row: 2 },
    ],
  })
})

test('reads a refund', () => {
  const { donations, error } = parseBankList(list(row(), row({ amount: '-5' }), row({ amount: '0' })))
  expect(error).toBeUndefined()
  expect(donations.map(({ amount }) => amount)).toEqual([5, -5, 0])
})

// A blank line between rows is parsed as one empty cell, hence 'Found 1'. The ID '123' is invalid
// because nothing is left of it after the three-character prefix.
test.each([
  ['  ', 'No data found.'],
  ['Date\tAmt\tName\n01/02/2024\t5\tNair', 'Data must be comma separated.'],
  ['a,b,c,d,e,f,g', 'Expecting 8 columns. Found 7'],
  [HEADER.replace('Date', 'date'), "Expecting first column in first row to be 'Date'. Found date."],
  [
    HEADER.replace('ID / GA from Tendrix', 'ID'),
    "fourth column in first row to be 'ID / GA from Tendrix'. Found ID.",
  ],
  [list(row(), '', row()), 'Expecting 8 columns. Found 1 on row 3'],
  [list(row(), row().replace('Ref', '"Ref')), 'Quoted field unterminated on row 3'],
  [list(row({ date: '1/2/2024' })), 'Invalid date 1/2/2024 on row 2'],
  [list(row({ date: '31/02/2024' })), 'Invalid date 31/02/2024 on row 2'],
  [list(row(), row({ amount: '£5' })), 'Invalid amount on row 3'],
  [list(row({ id: '123' })), 'Invalid user ID on row 2'],
])('refuses %j', (csv, error) => expect(parseBankList(csv).error).toContain(error))
