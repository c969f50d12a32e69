/*
 * Builds a TanStack table from the column descriptions and wraps it in a few functions that take a
 * `GroupColumn`. The table reads its cells through `cellValue`, so sorting and filtering see the
 * same values. Callers get back the plain groups in their current order, not the library's rows.
 */
import {
  columnFilteringFeature,
  createFilteredRowModel,
  createSortedRowModel,
  rowSortingFeature,
  tableFeatures,
  useTable,
  type ColumnDef,
} from '@tanstack/vue-table'
import { computed } from 'vue'
import type { Group } from '@/records/group'
import type { ColumnFilter } from './columnFilters'
import { cellValue, GROUP_COLUMNS, type CellValue, type GroupColumn } from './groupColumns'

const features = tableFeatures({
  columnFilteringFeature,
  rowSortingFeature,
  filteredRowModel: createFilteredRowModel(),
  sortedRowModel: createSortedRowModel(),
})

/**
 * Shared by all comparisons, since creating a collator is far slower than using one.
 */
const collator = new Intl.Collator()

/**
 * Both values come from one column and so have the same type. Missing ones are placed by
 * `sortUndefined` and needn't be handled here.
 */
const compare = (a: CellValue, b: CellValue) =>
  typeof a === 'number' ? a - Number(b) : collator.compare(String(a), String(b))

const columns = GROUP_COLUMNS.map((column): ColumnDef<typeof features, Group> => ({
  id: column.field,
  accessorFn: (group) => cellValue(column, group),
  sortFn: (a, b, id) => compare(a.getValue(id), b.getValue(id)),
  sortUndefined: 'last',
  sortDescFirst: false,
  // The filter value is the whole `ColumnFilter`, so the condition brings its own test.
  filterFn: (row, id, { condition, typed }: ColumnFilter) => condition.test(row.getValue(id), typed),
}))

/** Sorts and filters the groups of the grid. */
export function useGroupTable(groups: () => Group[]) {
  // The computed value makes the table follow the reactive data that `groups` reads.
  const table = useTable({ features, columns, data: computed(groups) })
  // The column is found because the table's column ids are the field names.
  const stateOf = ({ field }: GroupColumn) => table.getColumn(field)!

  return {
    rows: computed(() => table.getRowModel().rows.map(({ original }) => original)),
    sortOf: (column: GroupColumn) => stateOf(column).getIsSorted(),
    toggleSort: (column: GroupColumn) => stateOf(column).toggleSorting(),
    filterOf: (column: GroupColumn) => stateOf(column).getFilterValue() as ColumnFilter | undefined,
    // Without a filter this sets undefined, by which the library removes the column's filter.
    setFilter: (column: GroupColumn, filter?: ColumnFilter) => stateOf(column).setFilterValue(filter),
    // With `true` the filters are emptied rather than set back to the table's initial state.
    clearFilters: () => table.resetColumnFilters(true),
  }
}
