import type { Tryst } from '@/records/chat'
import { dayjs, isoDay } from '@/utils/dates'

/** Saturday 5th 14:30 pm */
export const handoverTime = ({ arrangedfor }: Pick<Tryst, 'arrangedfor'>) =>
  dayjs(arrangedfor).format('dddd Do HH:mm a')

export const isOddTime = (time: string) => !!time && (time < '07:00' || time >= '21:00')

/** The first and the last day on which a hand-over can be arranged. */
export const dayRange = () => ({ min: isoDay(dayjs()), max: isoDay(dayjs().add(14, 'day')) })
