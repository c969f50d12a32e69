/*
 * Presses Save on a new area while the fake API rejects with an unknown outcome. The card must say
 * that the area may have been saved, and stay open.
 */
import { expect, it, vi } from 'vitest'
import { OutcomeUnknownError } from '@/api/errors'
import { press, showModerator } from '@/testing/screens'
import AreaDetails from './AreaDetails.vue'

it('keeps the draft when the answer to Save is lost', async () => {
  const add = vi.fn().mockRejectedValue(new OutcomeUnknownError())
  // Without an id the area is a new one, so Save goes to `add`.
  const draft = { name: 'Riverside', wkt: 'POLYGON((0 0,1 0,1 1,0 0))', groupid: 1, locked: false }
  const card = showModerator(AreaDetails, draft, { location: { add } })
  await press('Save')
  expect(card.text()).toContain('this may have gone through')
  expect(card.emitted('close')).toBeUndefined()
})
