/*
 * Describes the columns of the group grid and works out what a group's cells hold. `cellValue`
 * reduces a field to a number, a text or undefined according to the column's kind, which is what
 * sorting and filtering use. `cellText` starts from that value and makes it readable, with the
 * column's own `text` function where there is one.
 */
import type { Group } from '@/records/group'
import { isoDay } from '@/utils/dates'
import { roundCoordinate } from '../roundCoordinate'

export type ColumnKind = 'text' | 'number' | 'date' | 'flag'

/** What a column sorts and filters by. Dates are ISO texts and flags 0 or 1. */
export type CellValue = string | number | undefined

export interface GroupColumn {
  heading: string
  field: keyof Group
  kind: ColumnKind
  /** In pixels. */
  width: number
  /** The cell's text, where it isn't the value. */
  text?: (value: number, group: Group) => string | number
  /** The class of a highlighted cell. */
  highlight?: (group: Group) => string | false
}

const MANY_AUTO_APPROVES = 50
const WIDTHS = { text: 150, number: 135, date: 135, flag: 100 }

/**
 * `more` is spread last, so that a width given there replaces the default of the kind.
 */
const column = (
  heading: string,
  field: keyof Group,
  kind: ColumnKind,
  more: Partial<GroupColumn> = {},
): GroupColumn => ({
  heading,
  field,
  kind,
  width: WIDTHS[kind],
  ...more,
})

export const GROUP_COLUMNS = [
  column('ID', 'id', 'number', { width: 84, highlight: ({ mentored }) => !!mentored && 'caretaker' }),
  column('Short Name', 'nameshort', 'text', { width: 130 }),
  column('Display Name', 'namedisplay', 'text'),
  column('Last Auto-Approve', 'lastautoapprove', 'date'),
  column('Auto-Approve %', 'recentautoapprovespercent', 'number', {
    width: 145,
    // The sign and the fraction are dropped for display only: -60 is drawn as 60 and 49.9 as 49.
    text: (percent, { publish }) => (publish ? Math.abs(Math.trunc(percent)) : '-'),
    // This compares the stored number, not the drawn one, so 49.9 and -60 stay plain while 50 is
    // highlighted.
    highlight: ({ publish, recentautoapprovespercent }) =>
      !!publish && (recentautoapprovespercent ?? 0) >= MANY_AUTO_APPROVES && 'unattended',
  }),
  column('Auto-Approves', 'recentautoapproves', 'number'),
  column('Active Mods', 'activemodcount', 'number'),
  column('Last Moderated', 'lastmoderated', 'date', { width: 145 }),
  column('Publish?', 'publish', 'flag', { width: 125 }),
  column('TS?', 'onhere', 'flag'),
  column('TN?', 'ontn', 'flag'),
  column('LJ?', 'onlovejunk', 'flag'),
  column('Region', 'region', 'text'),
  column('Lat', 'lat', 'number', { width: 100, text: roundCoordinate }),
  column('Lng', 'lng', 'number', { width: 100, text: roundCoordinate }),
  column('Founded', 'founded', 'date'),
  column('Affiliation Confirmed', 'affiliationconfirmed', 'date', { width: 145 }),
  column('Backup Owners Active', 'backupownersactive', 'number', { width: 150 }),
  column('Backup Mods Active', 'backupmodsactive', 'number', { width: 150 }),
]

export function cellValue({ field, kind }: GroupColumn, group: Group): CellValue {
  const value = group[field]
  // A flag is 0 when the field is missing, so it sorts with the unticked ones and not among the
  // missing values.
  if (kind === 'flag') return value ? 1 : 0
  // A 0 must stay a number here. Only what isn't a number becomes undefined, which sorts last.
  if (kind === 'number') return typeof value === 'number' ? value : undefined
  // An empty text becomes undefined too, so that 'Is empty' finds it.
  return value ? String(value) : undefined
}

export function cellText(column: GroupColumn, group: Group) {
  const value = cellValue(column, group)
  // `??` lets a 0 or an empty text from the column's function stand. Without such a function the
  // fraction is cut off, so 9.7 would show as 9.
  if (typeof value === 'number') return column.text?.(value, group) ?? Math.trunc(value)
  if (column.kind === 'text') return value ?? ''
  // Dates get here, and so do missing numbers, which therefore show a dash.
  return value ? isoDay(value) : '-'
}
