/*
 * Checks how `chatCollate` joins three texts from one sender, which `run` builds with an optional
 * change to the middle one. Since that text has a neighbour on each side, one changed field shows
 * whether it stops the join before it, the one after it, or both.
 */
import { expect, it } from 'vitest'
import type { ChatMessage } from '@/records/chat'
import { chatCollate } from './chatCollate'

const at = (minute: number) => new Date(Date.UTC(2024, 2, 4, 9, minute)).toISOString()

/** Three texts from one sender, two minutes apart, with a change to the second. */
const run = (second: Partial<ChatMessage> = {}): ChatMessage[] =>
  ['a', 'b', 'c'].map((message, n) => ({
    id: n + 1,
    chatid: 1,
    userid: 9,
    type: 'Default',
    message,
    date: at(2 * n),
    sameasnext: true,
    ...(n === 1 && second),
  }))

// The joined entry keeps the id and date of the third message, and only its text grows.
it('joins a run onto its last message, and leaves the records as they were', () => {
  const messages = run()
  expect(chatCollate(messages)).toEqual([{ ...messages[2], message: 'a\nb\nc' }])
  expect(messages).toEqual(run())
})

// A held, rejected or picture message joins on neither side, as both messages of a pair must be
// plain text, while `sameasnext` and an open reply only part it from the next one. Ten minutes is
// already too long a pause.
it.each<[string, Partial<ChatMessage>, string[]]>([
  ['comes ten minutes later', { date: at(10) }, ['a', 'b\nc']],
  ['is the last of its sender', { sameasnext: false }, ['a\nb', 'c']],
  ['is from somebody else', { userid: 8 }, ['a', 'b', 'c']],
  ['waits for a reply', { replyexpected: true }, ['a\nb', 'c']],
  ['has had its reply', { replyexpected: true, replyreceived: true }, ['a\nb\nc']],
  ['has a picture', { image: { path: '/lamp.jpg' } }, ['a', 'b', 'c']],
  ['is held', { reviewrequired: true }, ['a', 'b', 'c']],
  ['was rejected', { reviewrejected: true }, ['a', 'b', 'c']],
  ['is of another type', { type: 'Interested' }, ['a', 'b', 'c']],
])('when the second message %s', (_, second, texts) => {
  expect(chatCollate(run(second)).map(({ message }) => message)).toEqual(texts)
})

// With 1999 characters, "a", a line break and the message make 2001, one more than `MAX_TEXT`.
it.each([
  ['characters', 'x'.repeat(1999)],
  ['lines', 'x\n'.repeat(50)],
])('joins only what is shown without unfolding it, by its %s', (_, message) => {
  expect(chatCollate(run({ message })).map(({ message }) => message)).toEqual(['a', message, 'c'])
})
