/*
 * Turns the pasted text of a bank list into donations, stopping at the first fault. Papa Parse
 * splits the text into cells, tableError judges the table as a whole, and parseRow then takes the
 * rows below the header one by one. A result can hold both donations and an error: the rows above
 * a faulty one are returned with its message, whereas a fault in the table gives no donations.
 */
import Papa from 'papaparse'
import type { NewDonation } from '@/api/DonationsAPI'
import { dayjs, isoDay } from '@/utils/dates'
import { parseAmount } from '../parseAmount'

export interface BankDonation extends NewDonation {
  email: string
  /** The name and reference on the bank statement. */
  reference: string
  /** The header line is row 1. */
  row: number
}

const COLUMNS = 8
const CHECKED_HEADERS = [
  { column: 0, ordinal: 'first', name: 'Date' },
  { column: 1, ordinal: 'second', name: 'Amt' },
  { column: 3, ordinal: 'fourth', name: 'ID / GA from Tendrix' },
]
const ID_PREFIX_LENGTH = 3

function tableError({ data: [header], errors: [error], meta }: Papa.ParseResult<string[]>) {
  if (!header) return 'No data found.'
  // This comes before the column count, or a tab-separated list could be reported as having too
  // few columns.
  if (meta.delimiter !== ',') {
    return "Data must be comma separated.  If you've used Excel, please use a text editor such as Notepad to open the CSV file, and copy and paste from there."
  }
  // Papa counts rows from 0, so its row 2 is row 3 here. Some of its errors concern no row.
  if (error) return error.row === undefined ? error.message : `${error.message} on row ${error.row + 1}`
  if (header.length !== COLUMNS) return `Expecting 8 columns. Found ${header.length}`
  const wrong = CHECKED_HEADERS.find(({ column, name }) => header[column] !== name)
  return (
    wrong &&
    `Expecting ${wrong.ordinal} column in first row to be '${wrong.name}'. Found ${header[wrong.column]}.  Maybe you forgot the headers?`
  )
}

/** The donation in a row, or what is wrong with the row. */
function parseRow(cells: string[], row: number): BankDonation | string {
  if (cells.length !== COLUMNS) return `Expecting 8 columns. Found ${cells.length} on row ${row}`
  const [dateCell = '', amountCell = '', , idCell = '', email = '', , , reference = ''] = cells

  // Strict parsing refuses '1/2/2024', which lacks the zeros, and '31/02/2024', which is no real
  // day.
  const day = dayjs(dateCell, 'DD/MM/YYYY', true)
  if (!day.isValid()) return `Invalid date ${dateCell} on row ${row}`
  const amount = parseAmount(amountCell)
  if (amount === undefined) return `Invalid amount on row ${row}`
  const userid = parseInt(idCell.slice(ID_PREFIX_LENGTH), 10)
  if (Number.isNaN(userid)) return `Invalid user ID on row ${row}`

  return { date: isoDay(day), amount, userid, email, reference, row }
}

/** Reads the accounting system's list as far as its first error. */
export function parseBankList(csv: string): { donations: BankDonation[]; error?: string } {
  const table = Papa.parse<string[]>(csv.trim())
  const error = tableError(table)
  if (error) return { donations: [], error }

  const donations: BankDonation[] = []
  for (const cells of table.data.slice(1)) {
    // Each earlier row has added one donation, so the first row below the header is 0 + 2 = 2.
    const parsed = parseRow(cells, donations.length + 2)
    if (typeof parsed === 'string') return { donations, error: parsed }
    donations.push(parsed)
  }
  return { donations }
}
