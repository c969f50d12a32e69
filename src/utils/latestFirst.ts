import type { Time } from '@/records/common'

/** A copy sorted by a time field. Records without the time come last, in their given order. */
export function latestFirst<Field extends string, Entry extends { [name in Field]?: Time | null }>(
  records: Entry[] | null | undefined,
  field: Field,
): Entry[] {
  const timeOf = (record: Entry) => Date.parse(record[field] ?? '') || 0
  return [...(records ?? [])].sort((a, b) => timeOf(b) - timeOf(a))
}
