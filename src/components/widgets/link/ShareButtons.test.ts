/*
 * Presses one of the share buttons and checks the address it opens, then plays the person's
 * leaving and coming back.
 */
import { expect, it, vi } from 'vitest'
import { openLink } from '@/phone'
import { press, settle, showModerator } from '@/testing/screens'
import ShareButtons from './ShareButtons.vue'

// Only openLink is replaced, so that no address is really opened; the rest of the module stays
// real.
vi.mock('@/phone', async (original) => ({ ...(await original<object>()), openLink: vi.fn() }))

async function switchWindow(event: 'blur' | 'focus') {
  window.dispatchEvent(new Event(event))
  await settle()
}

it('opens an encoded address, and reports the first return from it', async () => {
  const buttons = showModerator(ShareButtons, {
    url: 'https://a.test/?b',
    title: 'Pots & pans',
    description: '#1',
  })
  await press('Email')
  expect(openLink).toHaveBeenCalledWith(
    'mailto:?subject=Pots%20%26%20pans&body=https%3A%2F%2Fa.test%2F%3Fb%0D%0A%0D%0A%231',
  )
  // Two round trips must give a single close event.
  for (const event of ['blur', 'focus', 'blur', 'focus'] as const) await switchWindow(event)
  expect(buttons.emitted('close')).toEqual([['email']])
})
