import { plural } from './plural'

const UNITS = [
  ['day', 24 * 60 * 60],
  ['hour', 60 * 60],
  ['minute', 60],
] as const

/** How long somebody usually takes to answer: "2 hours". */
export function replyTime(seconds: number): string {
  const [unit, length] = UNITS.find(([, length]) => seconds >= length) ?? ['second', 1]
  return plural(Math.round(seconds / length), unit)
}
