/*
 * Compares the ids in the drawn file with the list, order included; a slash in a name is a hyphen
 * there.
 */
import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { ICONS } from './icons'

it('has a drawing of each icon: after a change to the list, run `npm run icons`', () => {
  const drawn = readFileSync('src/assets/icons.svg', 'utf8').matchAll(/id="icon-([^"]+)"/g)
  expect([...drawn].map(([, name]) => name)).toEqual(ICONS.map((name) => name.replace('/', '-')))
})
