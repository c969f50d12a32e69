/*
 * Checks the choice, labels and order of the pages on which an item can be shared.
 */
import { expect, it } from 'vitest'
import type { Group } from '@/records/group'
import type { SocialAction } from '@/records/publicity'
import { shareTargets } from './shareTargets'

const group = (namedisplay: string, uids: number[], type = 'Trovana') =>
  ({ namedisplay, type, facebook: uids.map((uid) => ({ uid, name: `Page ${uid}` })) }) as Group

it('offers each named page, by community, and tells two of one community apart', () => {
  const groups = [group('Birchley', [1, 2]), group('ashcombe', [3, 4]), group('Club', [5], 'Other')]
  // Page 4 isn't named by the item, so ashcombe has one page left and needs no page name. Page 5
  // is named, but its group has another type.
  const targets = shareTargets({ uids: [2, 1, 3, 5] } as SocialAction, groups, [2])
  expect(targets).toMatchObject([
    { uid: 3, label: 'ashcombe', actioned: false },
    { uid: 1, label: 'Birchley (Page 1)', actioned: false },
    { uid: 2, label: 'Birchley (Page 2)', actioned: true },
  ])
})
