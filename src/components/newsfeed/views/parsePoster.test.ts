/*
 * Checks that parsePoster reads the details from JSON, and gives empty values for input that is
 * cut off, null or of the wrong type.
 */
import { expect, it } from 'vitest'
import { parsePoster } from './parsePoster'

it('reads the details, with emoji and coordinates as text', () => {
  // The longitude of 0 must count as a real coordinate, not as a missing one.
  const message = JSON.stringify({ name: ' Hall ', description: 'Door \\u{1f6aa}', lat: '52.5', lng: 0 })
  expect(parsePoster(message)).toEqual({
    title: '',
    name: 'Hall',
    description: 'Door 🚪',
    position: { lat: 52.5, lng: 0 },
  })
})

it.each(['{ "title": "Church h', 'null', '{ "name": 3, "lat": null, "lng": null }', null])(
  'finds nothing in %j',
  (message) => {
    expect(parsePoster(message)).toEqual({ title: '', name: '', description: '', position: undefined })
  },
)
