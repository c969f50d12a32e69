import type { MyGroup } from '@/records/group'
import { dayjs } from '@/utils/dates'
import { shuffle } from '@/utils/shuffle'

const YEAR = 365
const WEEK = 7 * 24 * 60 * 60 * 1000

/** A device asks at most once a week, whatever the answer was. */
export const mayAsk = (lastAsk: number | undefined, now = Date.now()) => !lastAsk || now - lastAsk > WEEK

/** A random group whose yearly confirmation is due from this moderator. */
export const groupToAskAbout = (groups: MyGroup[]): MyGroup | undefined =>
  shuffle([...groups]).find(
    ({ type, role, affiliationconfirmed }) =>
      type === 'Trovana' &&
      role !== 'Member' &&
      (!affiliationconfirmed || dayjs().diff(affiliationconfirmed, 'day') > YEAR),
  )
