/*
 * Checks the outline colour and the description of a travel-time area.
 */
import { expect, it } from 'vitest'
import { describeChoices, outlineColour } from './isochroneLooks'

// The nickname outranks the transport in the first case. For 45 minutes the slider is at 100 * 40
// / 45 = 88.9, rounded to 89.
it.each([
  [{ nickname: 'Work', transport: 'Walk', minutes: 5 }, 'red', 'Slider at 0% by Walk'],
  [{ transport: 'Cycle', minutes: 45 }, 'orange', 'Slider at 89% by Cycle'],
  [{ minutes: 20 }, 'yellow', 'Slider at 33% by default transport (drive)'],
  [{ minutes: 15 }, 'darkblue', 'Slider at 22% by default transport (drive)'],
] as const)('shows %o in %s', (area, colour, text) => {
  expect([outlineColour(area), describeChoices(area)]).toEqual([colour, text])
})
