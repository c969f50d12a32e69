/*
 * Checks the button's text and whether it can be pressed at three trust levels.
 */
import { expect, test } from 'vitest'
import { useAuthStore } from '@/store/auth'
import { settle, showModerator } from '@/testing/screens'
import DonateTimeButton from './DonateTimeButton.vue'

// Declined and Excluded read the same and differ only in being disabled, so both properties are
// compared.
test.each([
  ['Declined', 'Donate time', false],
  ['Excluded', 'Donate time', true],
  ['Advanced', 'Donating time.  Thanks!', true],
] as const)('with the trust level %s it reads "%s" (disabled: %s)', async (trustlevel, label, disabled) => {
  const part = showModerator(DonateTimeButton, {})
  useAuthStore().setUser({ id: 1, displayname: 'Morwenna Ash', trustlevel })
  await settle()
  const button = part.get('button')
  expect([button.text(), button.element.disabled]).toEqual([label, disabled])
})
