/*
 * Mounts the summary with posts at the edges of its window: 30 days old still counts, 31 days old
 * and deleted ones don't, and kinds without posts show 0.
 */
import { expect, it } from 'vitest'
import { showModerator } from '@/testing/screens'
import ModMemberSummary from './ModMemberSummary.vue'

it('counts the posts of the last 30 days that were not deleted', () => {
  const messagehistory = [
    { type: 'Offer', daysago: 30 },
    { type: 'Offer', daysago: 31 },
    { type: 'Wanted', daysago: 1, deleted: true },
  ]
  const summary = showModerator(ModMemberSummary, { member: { id: 8, messagehistory } })
  expect(summary.findAll('button').map((button) => button.text())).toEqual([
    '1 OFFER',
    '0 WANTEDs',
    '0 Modmails',
  ])
})
