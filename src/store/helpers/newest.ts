import type { Stored } from '@/records/common'

const RETAIN_COUNT = 100
// Only full days count: an entry of 7 days and 23 hours is 7 days old.
const RETAIN_AGE = 8 * 24 * 60 * 60 * 1000

const storedAt = (record: Stored) => record.addedToStore ?? 0

/** The cache entries to save: the newest 100 that are not older than 7 days. */
export function newest<Entry extends object>(
  records: Record<number, Entry>,
  timeOf: (record: Entry) => number = storedAt,
): Record<number, Entry> {
  const oldest = Date.now() - RETAIN_AGE
  const young = Object.entries(records)
    .map(([id, record]) => ({ id, record, time: timeOf(record) }))
    .filter(({ time }) => time > oldest)
  if (young.length > RETAIN_COUNT) young.sort((a, b) => b.time - a.time).length = RETAIN_COUNT
  return Object.fromEntries(young.map(({ id, record }) => [id, record]))
}
