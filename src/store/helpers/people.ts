import type { ModeratedUser } from '@/records/member'

type Show = (id: number, person?: ModeratedUser) => void

const lists: Show[] = []

/**
 * For stores whose records show people. Each is told what the server has when somebody's record is read again,
 * and gets no record for somebody who is gone.
 */
export const followPeople = (show: Show) => void lists.push(show)

/** Only the store of people calls this. */
export const showPerson: Show = (id, person) => lists.forEach((show) => show(id, person))
