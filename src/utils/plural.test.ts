/*
 * Covers a noun that gets its ending, and a list, where 5 runs past the end and takes the last
 * form.
 */
import { expect, it } from 'vitest'
import { plural } from './plural'

it.each([
  [1, 'item', '1 item'],
  [0, 'view', '0 views'],
  [1, ['group is', 'groups are'], '1 group is'],
  [5, ['group is', 'groups are'], '5 groups are'],
])('counts %i of %s', (count, word, text) => expect(plural(count, word)).toBe(text))
