/*
 * Checks the three kinds of advice on an item's name: vague names, safety warnings and duplicates
 * among the member's own posts.
 */
import { expect, it } from 'vitest'
import type { Message } from '@/records/message'
import { duplicateOf, isVague, safetyAdvice } from './itemAdvice'

it('finds a name vague only as a whole', () => {
  expect(['Stuff', 'garden tools', 'my stuff', ''].map(isVague)).toEqual([true, false, false, false])
})

// "Cot mattress" also contains "mattress", and "car seat cushion" contains "cushion", so these
// rows depend on the order of the warnings. "Sofabed" shows that a keyword counts inside a longer
// word.
it.each([
  ['Cot mattress', 'Cot Mattress'],
  ['car seat cushion', 'Car seats'],
  ['Bike helmets', 'Motorcycle and cycle helmets'],
  ['Sofabed', 'Upholstered household items and furniture'],
  ['Kettle', undefined],
])('gives the most specific advice for %s', (name, type) => {
  expect(safetyAdvice(name)?.type).toBe(type)
})

it.each([
  ['an open post', {}, true],
  ['a withdrawn one', { outcomes: [{ outcome: 'Withdrawn' }] }, false],
  ['another type', { type: 'Wanted' }, false],
  ['the post that is being reposted', { id: 7 }, false],
  ['a longer name', { item: { name: 'Chairs' } }, false],
  ['a post without an item', { item: undefined }, false],
])('looks for a duplicate: %s', (_, differences, expected) => {
  // The differences come last, so they replace the defaults, which on their own make a duplicate.
  const post = { id: 1, type: 'Offer', item: { name: 'Chair' }, ...differences } as Message
  expect(!!duplicateOf({ id: 7, type: 'Offer', item: 'chair' }, [post])).toBe(expected)
})
