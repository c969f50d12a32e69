/*
 * Each row hands startingView a group and names the map view it should give. toEqual ignores keys
 * that are undefined, so the unknown community's `center: undefined` still matches `{ zoom: 13 }`.
 */
import { expect, it } from 'vitest'
import { startingView } from './startingView'

const triangle = (size: number) => `POLYGON((0 0,${size} 0,0 ${size},0 0))`
/**
 * The box around triangle(2) runs from 0 to 2 both ways.
 */
const fitted = (size: number) => ({ bounds: { swlat: 0, swlng: 0, nelat: size, nelng: size } })

it.each([
  ['the posting area', { poly: triangle(2), polyofficial: triangle(1) }, fitted(2)],
  ['the core area without one', { poly: '', polyofficial: triangle(1) }, fitted(1)],
  [
    'the centre without a readable area',
    { polyofficial: 'POLYGON((1 2,oops', lat: 52, lng: -1 },
    { center: { lat: 52, lng: -1 }, zoom: 13 },
  ],
  ['the default centre for an unknown community', undefined, { zoom: 13 }],
])('starts on %s', (_, group, view) => {
  expect(startingView(group)).toEqual(view)
})
