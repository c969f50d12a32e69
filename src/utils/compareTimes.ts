import type { Time } from '@/records/common'

/** Orders the server's times, earliest and absent ones first. They sort as plain text, without the slow locale rules. */
export function compareTimes(a: Time | null | undefined, b: Time | null | undefined) {
  const [first, second] = [a ?? '', b ?? '']
  return Number(first > second) - Number(first < second)
}
