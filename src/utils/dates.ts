import dayjs, { type ConfigType } from 'dayjs'
import advancedFormat from 'dayjs/plugin/advancedFormat'
import customParseFormat from 'dayjs/plugin/customParseFormat'
import isBetween from 'dayjs/plugin/isBetween'
import isSameOrAfter from 'dayjs/plugin/isSameOrAfter'
import isSameOrBefore from 'dayjs/plugin/isSameOrBefore'
import isToday from 'dayjs/plugin/isToday'
import localizedFormat from 'dayjs/plugin/localizedFormat'
import relativeTime from 'dayjs/plugin/relativeTime'

// Everything imports the date library from here, so that it always has the same extensions.
dayjs.extend(advancedFormat)
dayjs.extend(customParseFormat)
dayjs.extend(isBetween)
dayjs.extend(isSameOrAfter)
dayjs.extend(isSameOrBefore)
dayjs.extend(isToday)
dayjs.extend(localizedFormat)
dayjs.extend(relativeTime)

export { dayjs }

const formatter = (format: string) => (time: ConfigType) => (time ? dayjs(time).format(format) : '')

/** 5th March, 2024 */
export const dateonly = formatter('Do MMMM, YYYY')
/** 5th March, 2024 14:07:09 */
export const datetime = formatter('Do MMMM, YYYY HH:mm:ss')
/** 5th Mar, 2024 14:07 */
export const datetimeshort = formatter('Do MMM, YYYY HH:mm')
/** Mar 05, 2024 */
export const dateshort = formatter('MMM DD, YYYY')

/** How date fields and the server write a day. */
export const ISO_DAY = 'YYYY-MM-DD'
/** 2024-03-05 */
export const isoDay = (time: ConfigType) => dayjs(time).format(ISO_DAY)

/** 14:07 today, 05 Mar 2024 14:07 on any other day */
export const timeadapt = (time: ConfigType) =>
  time ? dayjs(time).format(dayjs(time).isToday() ? 'HH:mm' : 'DD MMM YYYY HH:mm') : ''

/** 3 hours ago */
export function timeago(time: ConfigType): string {
  if (!time) return ''
  const phrase = dayjs(time).fromNow()
  return /^1 .*s ago$/.test(phrase) ? phrase.replace(/s ago$/, ' ago') : phrase
}
