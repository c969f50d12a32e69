/*
 * Holds the conditions by which the grid's columns can be filtered, listed by the kind of column.
 * A chosen condition and the typed text together form a filter, whose test gets the cell's value
 * and that text.
 */
import { isoDay } from '@/utils/dates'
import type { CellValue, ColumnKind } from './groupColumns'

interface Condition {
  text: string
  /** It needs no typed value. */
  standalone?: boolean
  /**
   * The value is undefined where the group has none. `Number(undefined)` is NaN, so such a row
   * fails both 'At least' and 'At most'.
   */
  test: (value: CellValue, typed: string) => boolean
}

export interface ColumnFilter {
  condition: Condition
  typed: string
}

/**
 * Ignores case on both sides and spaces around the typed text. A missing value is compared as an
 * empty text, so "Doesn't contain" keeps it.
 */
const textTest = (test: (value: string, typed: string) => boolean) => (value: CellValue, typed: string) =>
  test(String(value ?? '').toLowerCase(), typed.trim().toLowerCase())

/**
 * Testing for undefined is enough, because `cellValue` also turns null and empty texts into
 * undefined.
 */
const IS_EMPTY: Condition = { text: 'Is empty', standalone: true, test: (value) => value === undefined }

/** What each kind of column can be filtered by; the first is offered at the start. */
export const CONDITIONS: Record<ColumnKind, [Condition, ...Condition[]]> = {
  text: [
    { text: 'Contains', test: textTest((value, typed) => value.includes(typed)) },
    { text: "Doesn't contain", test: textTest((value, typed) => !value.includes(typed)) },
    { text: 'Is', test: textTest((value, typed) => value === typed) },
    IS_EMPTY,
  ],
  number: [
    { text: 'At least', test: (value, typed) => Number(value) >= Number(typed) },
    { text: 'At most', test: (value, typed) => Number(value) <= Number(typed) },
    { text: 'Equals', test: (value, typed) => value === Number(typed) },
    IS_EMPTY,
  ],
  date: [
    { text: 'On or before', test: (value, typed) => !!value && isoDay(value) <= typed },
    { text: 'On or after', test: (value, typed) => !!value && isoDay(value) >= typed },
    IS_EMPTY,
  ],
  flag: [
    { text: 'All', test: () => true },
    { text: 'Ticked', standalone: true, test: (value) => !!value },
    { text: 'Not ticked', standalone: true, test: (value) => !value },
  ],
}

/**
 * Spaces alone don't count as typed, but '0' does.
 */
export const isComplete = ({ condition, typed }: ColumnFilter) => !!condition.standalone || !!typed.trim()
