/*
 * Checks which broken links and which communities are reported, with one community per case whose
 * defaults make it eligible.
 */
import { expect, it } from 'vitest'
import type { MyGroup } from '@/records/group'
import { missingLinks } from './missingLinks'

const working = { type: 'Page', valid: 1 }
const broken = { type: 'Page', valid: 0 }

// The numbers are the broken pages and the communities to link. They can differ: a broken link of
// type `Group` is no page, but its community still needs linking.
it.each([
  ['a working page', { facebook: [working] }, 0, 0],
  ['a broken page', { facebook: [working, broken] }, 1, 1],
  ['a broken link of another type', { facebook: [{ ...broken, type: 'Group' }] }, 0, 1],
  ['an empty list', { facebook: [] }, 0, 1],
  ['no list', {}, 0, 1],
  ['an unpublished community', { publish: 0, facebook: [broken] }, 0, 0],
  ['a plain membership', { role: 'Member', facebook: [broken] }, 0, 0],
  ['another type of group', { type: 'Other', facebook: [broken] }, 0, 0],
])('reports %s', (_, fields, pages, communities) => {
  const { invalid, notlinked } = missingLinks([
    { type: 'Trovana', role: 'Owner', publish: 1, ...fields } as MyGroup,
  ])
  expect([invalid.length, notlinked.length]).toEqual([pages, communities])
})
