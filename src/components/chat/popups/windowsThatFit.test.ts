/*
 * Checks the room beside a page, then which windows fill it.
 */
import { expect, it } from 'vitest'
import { roomForWindows, windowsThatFit } from './windowsThatFit'

const windows = [{ id: 3 }, { id: 5, width: 500 }, { id: 9 }]

it.each([
  [1280, 16, 328],
  [1920, 16, 648],
  [1920, 20, 540],
  [1199, 16, 0],
  [1280, 26, 0],
])('a screen of %i pixels, with text of %i pixels, leaves %i', (width, textSize, room) => {
  expect(roomForWindows(width, width / textSize)).toBe(room)
})

// With 900 pixels and 9 opened last, 9 and 3 take 320 each, and the 260 left are too few for 5.
it.each([
  [1280, null, [3, 5, 9]],
  [900, null, [3, 5]],
  [900, 9, [3, 9]],
  [400, 5, [5]],
])('on %i pixels, with %s opened last, shows %j', (width, latest, ids) => {
  expect(windowsThatFit(windows, width, latest).map(({ id }) => id)).toEqual(ids)
})
