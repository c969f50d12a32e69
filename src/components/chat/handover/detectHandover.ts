/*
 * Narrows a chat down in steps: a recent promise by either side ends the search, then some request
 * must concern an open offer of the member's own, and only then are the member's recent messages
 * read for a day or, failing that, an address. An empty object and undefined mean different things
 * to the caller.
 */
import type { Dayjs } from 'dayjs'
import type { ChatMessage } from '@/records/chat'
import { ADDRESS_WORDS, DAY_WORDS } from '@/utils/constants'
import { dayjs } from '@/utils/dates'
import { idOf } from '@/utils/parties'

const RECENT_HOURS = 5 * 24
/**
 * The order must match dayjs's `day()`, which counts from Sunday as 0.
 */
const WEEKDAYS = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat']

/**
 * Returns the listed word, not the text's own spelling, so dayOf can compare it exactly.
 */
const firstWord = (words: string[], { message }: ChatMessage) =>
  words.find((word) => new RegExp(`\\b${word}\\b`, 'i').test(message ?? ''))

function dayOf(word: string): Dayjs {
  const today = dayjs().startOf('day')
  const weekday = WEEKDAYS.indexOf(word.slice(0, 3))
  // On a Saturday (6), 'fri' gives (5 - 6 + 7) % 7 = 6 days ahead, and 'sat' gives 0, which is
  // today.
  if (weekday >= 0) return today.add((weekday - today.day() + 7) % 7, 'day')
  return word === 'tomorrow' ? today.add(1, 'day') : today
}

/**
 * Whether somebody seems to be arranging to hand over an offer that they have not promised: they have lately
 * named a day or an address. Gives the last day named, if any.
 */
export function detectHandover(messages: ChatMessage[], myid?: number): { day?: Dayjs } | undefined {
  const recent = messages.filter(({ date }) => dayjs().diff(date, 'hour') < RECENT_HOURS)
  if (recent.some(({ type }) => type === 'Promised')) return undefined

  // Older promises rule out only the offer they refer to.
  const promised = messages.filter(({ type, userid }) => type === 'Promised' && userid === myid)
  const asksForOpenOffer = ({ type, refmsg: post }: ChatMessage) =>
    type === 'Interested' &&
    post?.type === 'Offer' &&
    idOf(post.fromuser) === myid &&
    !!post.availablenow &&
    !post.outcomes?.length &&
    !promised.some(({ refmsg }) => refmsg?.id === post.id)
  if (!messages.some(asksForOpenOffer)) return undefined

  const mine = recent.filter(({ userid }) => userid === myid)
  // Messages without a day drop out here, so a later 'Fine' doesn't hide an earlier day.
  const dayWord = mine.flatMap((message) => firstWord(DAY_WORDS, message) ?? []).at(-1)
  if (dayWord) return { day: dayOf(dayWord) }
  return mine.some((message) => message.type === 'Address' || firstWord(ADDRESS_WORDS, message))
    ? {}
    : undefined
}
