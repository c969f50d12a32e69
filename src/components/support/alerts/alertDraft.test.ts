/*
 * Checks when a draft makes an alert, and what is then sent.
 */
import { expect, it } from 'vitest'
import { alertOf, emptyAlertDraft } from './alertDraft'

/**
 * Complete enough to send, so each gap below is the sole reason for a refusal.
 */
const draft = { ...emptyAlertDraft(), from: 'info', groupid: 2, subject: 'Hello', text: 'Good news' }

it.each([{ from: '' }, { groupid: null }, { groupid: 0 }, { subject: ' ' }, { text: '' }])(
  'has nothing to send with %o',
  (gap) => expect(alertOf({ ...draft, ...gap })).toBeUndefined(),
)

it('addresses one group by its id, and all by their name', () => {
  expect(alertOf(draft)).toMatchObject({ groupid: 2, askclick: 0, tryhard: 0 })
  // The id -2 stands for all groups, and is replaced by their name.
  expect(alertOf({ ...draft, groupid: -2, askclick: true })).toMatchObject({
    groupid: 'AllTrovana',
    askclick: 1,
  })
})

// A non-breaking space counts as blank, but an image is content even without words.
it.each([
  ['<p><br></p>', false],
  ['<p>&nbsp;</p>', false],
  ['<p>Hello</p>', true],
  ['<img src="https://example.test/poster.png">', true],
])('sends the markup %s: %s', (html, isSent) => {
  expect(alertOf({ ...draft, html })?.html).toBe(isSent ? html : undefined)
})
