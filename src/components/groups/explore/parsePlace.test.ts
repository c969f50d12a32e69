/*
 * Checks that corners are put in order and that malformed input gives undefined rather than an
 * error.
 */
import { expect, it } from 'vitest'
import { parsePlace } from './parsePlace'

it('takes any two opposite corners', () => {
  expect(parsePlace('{"name":"Dunmere","bbox":[[53,-2],[52,-1]]}')).toEqual({
    name: 'Dunmere',
    bounds: { swlat: 52, swlng: -2, nelat: 53, nelng: -1 },
  })
})

// `null` parses but throws when it is destructured, and "ab" has the right length but no `every`.
it.each([
  undefined,
  '{',
  'null',
  '{}',
  '{"bbox":"ab"}',
  '{"bbox":[[1,2]]}',
  '{"bbox":[[1,"2"],[3,4]]}',
  '{"bbox":[[91,2],[3,4]]}',
])('finds no place in %s', (json) => expect(parsePlace(json)).toBeUndefined())
