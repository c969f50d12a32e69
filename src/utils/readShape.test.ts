/*
 * Covers missing, unreadable and empty areas, and a geometry without area.
 */
import { expect, it } from 'vitest'
import { readShape } from './readShape'

it.each([null, '', 'POLYGON((nonsense', 'POLYGON EMPTY', 'POINT(1 2)'])('finds no area in %j', (wkt) => {
  expect(readShape(wkt)).toBeUndefined()
})
