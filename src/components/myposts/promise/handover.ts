import type { Tryst } from '@/records/chat'
import { dayjs } from '@/utils/dates'

export const DAY = 'YYYY-MM-DD'
export const TIME = 'HH:mm'

/** Saturday 5th 14:30 pm */
export const handoverTime = ({ arrangedfor }: Tryst) => dayjs(arrangedfor).format('dddd Do HH:mm a')

export const isOddTime = (time: string) => !!time && (time < '07:00' || time >= '21:00')

/** The first and the last day on which a hand-over can be arranged. */
export const dayRange = () => ({ min: dayjs().format(DAY), max: dayjs().add(14, 'day').format(DAY) })
