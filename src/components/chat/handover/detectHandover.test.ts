/*
 * Builds short chats around one offer and checks which of three answers detectHandover gives: a
 * day, an empty object for a hand-over without a day, or undefined for no question at all. The
 * clock is fixed, since both the age of a message and the meaning of a weekday depend on it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ChatMessage } from '@/records/chat'
import type { Message } from '@/records/message'
import { dayjs } from '@/utils/dates'
import { detectHandover } from './detectHandover'

const ME = 5
const offer = { id: 7, type: 'Offer', fromuser: { id: ME }, availablenow: 1 } as Message

// A Saturday.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 2, 9, 12) }))
afterEach(() => void vi.useRealTimers())

/**
 * By default a message is the member's own and a day old, so it counts as recent.
 */
const says = (message: string, more: Partial<ChatMessage> = {}, daysAgo = 1): ChatMessage => ({
  id: 1,
  chatid: 1,
  userid: ME,
  type: 'Default',
  message,
  date: dayjs().subtract(daysAgo, 'day').toISOString(),
  ...more,
})
/**
 * Ten days is beyond the recent period: the request for the offer may be old, only the arranging
 * has to be new.
 */
const interest = (post: Partial<Message> = {}) =>
  says('May I have it?', { userid: 9, type: 'Interested', refmsg: { ...offer, ...post } }, 10)

// From Saturday the 9th, Friday is six days ahead, the 15th. It beats 'Tomorrow' in the same text
// because words are tried in the order of their list, not of the text. Across texts, the last one
// that names a day decides.
it.each([
  [['Come on Sat'], 9],
  [['Tomorrow or Friday'], 15],
  [['Monday', 'No, this evening', 'Fine'], 9],
  [['tomorrow'], 10],
])('takes the day from %j', (texts, date) => {
  expect(detectHandover([interest(), ...texts.map((text) => says(text))], ME)?.day?.date()).toBe(date)
})

it('asks without a day after an address', () => {
  expect(detectHandover([interest(), says('1 Mill Lane')], ME)).toEqual({})
  expect(detectHandover([interest(), says('', { type: 'Address' })], ME)).toEqual({})
})

// The chats are functions because `says` reads the clock, and this table is built before
// beforeEach has set it.
it.each<[string, () => ChatMessage[]]>([
  ['parts of words', () => [interest(), says('I am housed on mondays')]],
  ['an old address', () => [interest(), says('1 Mill Lane', {}, 6)]],
  ["the other member's day", () => [interest(), says('Tomorrow?', { userid: 9 })]],
  ['an offer that has gone', () => [interest({ availablenow: 0 }), says('Tomorrow')]],
  ["somebody else's offer", () => [interest({ fromuser: 9 }), says('Tomorrow')]],
  ['any recent promise', () => [interest(), says('', { type: 'Promised', userid: 9 }), says('Tomorrow')]],
  [
    'an old promise of it',
    () => [interest(), says('', { type: 'Promised', refmsg: offer }, 8), says('Tomorrow')],
  ],
])('does not ask about %s', (_, messages) => expect(detectHandover(messages(), ME)).toBeUndefined())
