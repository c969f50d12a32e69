import type { Time } from '@/records/common'

/** One of the server's times in milliseconds, for sorting and comparing; 0 for an absent one. */
export const timeOf = (time: Time | null | undefined) => Date.parse(time ?? '') || 0

/** Orders the server's times, earliest and absent ones first. */
export const compareTimes = (a: Time | null | undefined, b: Time | null | undefined) => timeOf(a) - timeOf(b)
