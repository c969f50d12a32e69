/*
 * Checks `aboutMeQuestion` on both sides of its two limits: more than seven whole days since
 * joining, and six calendar months, at most 184 days, since the last edit.
 */
import { expect, it } from 'vitest'
import { dayjs } from '@/utils/dates'
import { aboutMeQuestion } from './useAboutMePrompt'

const daysAgo = (days: number) => dayjs().subtract(days, 'days').toISOString()

it.each([
  [{ added: daysAgo(7) }, undefined],
  [{ added: daysAgo(8), aboutme: { text: '' } }, 'write'],
  [{ added: daysAgo(400), aboutme: { text: 'Hello', timestamp: daysAgo(170) } }, undefined],
  [{ added: daysAgo(400), aboutme: { text: 'Hello', timestamp: daysAgo(186) } }, 'review'],
])('decides what to ask, case %#', (me, question) => {
  expect(aboutMeQuestion(me)).toBe(question)
})
