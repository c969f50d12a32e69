import type { Time } from '@/records/common'
import { timeOf } from './compareTimes'

/** A copy sorted by a time field. Records without the time come last, in their given order. */
export function latestFirst<Field extends string, Entry extends { [name in Field]?: Time | null }>(
  records: Entry[] | null | undefined,
  field: Field,
): Entry[] {
  // Each time is parsed once, since a map's list holds thousands of posts.
  return (records ?? [])
    .map((record) => ({ record, time: timeOf(record[field]) }))
    .sort((a, b) => b.time - a.time)
    .map(({ record }) => record)
}
