/*
 * Presses through the share button's last resort, in which a dialog shows the link itself.
 */
import { expect, it, vi } from 'vitest'
import { canShare, copyText } from '@/phone'
import { press, showModerator } from '@/testing/screens'
import ShareButton from './ShareButton.vue'

vi.mock('@/phone', { spy: true })

it('shows the link where the browser can neither share nor copy it, and can try again', async () => {
  vi.mocked(canShare).mockResolvedValue(false)
  // The two outcomes are used up in order: the first press is refused and opens the dialog, and
  // the retry succeeds and closes it.
  vi.mocked(copyText).mockRejectedValueOnce(new Error('refused')).mockResolvedValueOnce()
  showModerator(ShareButton, { title: 'Sofa', url: 'https://a.test/sofa' })
  await press('Share')
  expect(document.querySelector('.modal')?.textContent).toContain('https://a.test/sofa')
  await press('Try again')
  expect(copyText).toHaveBeenCalledTimes(2)
  expect(document.querySelector('.modal')).toBeNull()
})
