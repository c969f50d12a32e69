/*
 * Pins down which texts parseAmount reads as pounds and pence, and which give undefined.
 */
import { expect, test } from 'vitest'
import { parseAmount } from './parseAmount'

test.each([
  ['1,250.00', 1250],
  [' 10.50 ', 10.5],
  ['.5', 0.5],
  ['3.0000', 3],
  ['0.00', 0],
  ['-1,250.50', -1250.5],
])('"%s" is £%s', (text, amount) => expect(parseAmount(text)).toBe(amount))

// '1,25' and '0,250' have wrong thousands groups, and '1.005' has a fraction of a penny.
test.each(['', '-', '--5', '£5', '5 pounds', '1,25', '0,250', '1.005', '1e3', '1 250'])(
  '"%s" is no amount',
  (text) => expect(parseAmount(text)).toBeUndefined(),
)
