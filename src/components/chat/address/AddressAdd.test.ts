/*
 * Mounts the address form with an address already chosen, then checks what Enter does in its first
 * input.
 */
import { expect, it } from 'vitest'
import { showModerator } from '@/testing/screens'
import AddressAdd from './AddressAdd.vue'

it('lets Enter in the postcode send no address, although one is chosen below', async () => {
  const input = showModerator(AddressAdd, { pafid: 5, closable: false }).get('input')
  // The list of places is closed again.
  await input.trigger('keydown', { key: 'Escape' })
  // dispatchEvent returns false only if a handler prevented the default, which needs `cancelable`.
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  expect(input.element.dispatchEvent(enter)).toBe(false)
})
