/*
 * Checks the order that inReviewOrder gives, ties included.
 */
import { expect, test } from 'vitest'
import { inReviewOrder } from './inReviewOrder'

test("complete declarations come first, and equal ones keep the server's order", () => {
  // These score 0, 1, 2 and 2, so the last two move to the front in their given order.
  const declarations = [
    { fullname: 'Marsh', postcode: null },
    { fullname: 'Amir Shah', postcode: '' },
    { fullname: 'Priya Nair', postcode: 'SB1 1AA' },
    { fullname: 'Joan Pike', postcode: 'SB1 2BB' },
  ]
  const names = inReviewOrder(declarations).map(({ fullname }) => fullname)
  expect(names).toEqual(['Priya Nair', 'Joan Pike', 'Amir Shah', 'Marsh'])
})
