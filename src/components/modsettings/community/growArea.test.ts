/*
 * Grows a small square by several distances and checks that its northern edge has moved by about
 * as much, measured along a meridian.
 */
import { expect, it } from 'vitest'
import { boxOf, getDistance } from '@/utils/areas'
import { readShape } from '@/utils/readShape'
import { growArea } from './growArea'

const SQUARE = 'POLYGON((-1.6 52.4,-1.4 52.4,-1.4 52.6,-1.6 52.6,-1.6 52.4))'

it.each([0, 100, 5000, 30_000])('moves the edge outwards by %i metres', (metres) => {
  const { nelat } = boxOf(growArea(readShape(SQUARE)!, metres, 'saved'))!
  const moved = getDistance({ lat: 52.6, lng: 0 }, { lat: nelat, lng: 0 })
  // The allowance is 2 percent, so 600 metres at 30,000, and nothing at 0, where the outline must
  // stay as it was.
  expect(Math.abs(moved - metres)).toBeLessThanOrEqual(metres * 0.02)
})
