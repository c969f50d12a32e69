import { expect, it } from 'vitest'
import { windowsThatFit } from './windowsThatFit'

const windows = [{ id: 3 }, { id: 5, width: 500 }, { id: 9 }]

it.each([
  [1280, null, [3, 5, 9]],
  [900, null, [3, 5]],
  [900, 9, [3, 9]],
  [400, 5, [5]],
])('on %i pixels, with %s opened last, shows %j', (width, latest, ids) => {
  expect(windowsThatFit(windows, width, latest).map(({ id }) => id)).toEqual(ids)
})
