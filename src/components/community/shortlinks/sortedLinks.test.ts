/*
 * Checks that sortedLinks drops links of other types and orders the rest without regard to case, a
 * missing name counting as empty.
 */
import { expect, it } from 'vitest'
import type { Shortlink } from '@/records/shortlink'
import { sortedLinks } from './sortedLinks'

it("lists communities' links by name in any letter case, those without a name first", () => {
  const links = [
    { id: 1, type: 'Group', nameshort: 'Birchley' },
    { id: 2, type: 'Other', nameshort: 'Poster' },
    { id: 3, type: 'Group', nameshort: 'ashcombe' },
    { id: 4, type: 'Group' },
  ] as Shortlink[]
  expect(sortedLinks(links).map(({ id }) => id)).toEqual([4, 3, 1])
})
