/*
 * Checks that an empty keyword, here the one for wanted posts, gives way to the built-in word.
 */
import { expect, it } from 'vitest'
import type { MyGroup } from '@/records/group'
import { typeOptions } from './typeOptions'

it('keeps the usual word where a community has none of its own', () => {
  const group = { settings: { keywords: { offer: 'GIVING', wanted: '' } } } as MyGroup
  expect(typeOptions(group).map(({ text }) => text)).toEqual(['GIVING', 'WANTED'])
})
