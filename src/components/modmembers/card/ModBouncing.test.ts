/*
 * Drives the bouncing notice through its two outcomes: a role that gives no right to reactivate,
 * and a press of Reactivate that fails before it works.
 */
import { expect, it, vi } from 'vitest'
import { lost, press, showModerator } from '@/testing/screens'
import ModBouncing from './ModBouncing.vue'

const user = { id: 22, userid: 13, displayname: 'Frank Moss', email: 'frank@example.test' }

it.each([
  ['Moderator', 'you can only do this to members, and their role is Moderator.'],
  [undefined, 'you can only do this to members.'],
])('lets a moderator not reactivate somebody whose role is %s', (role, text) => {
  const notice = showModerator(ModBouncing, { user: { ...user, role } })
  expect(notice.text()).toContain(text)
  expect(notice.text()).not.toContain('Reactivate')
})

it('says that mail is tried again only once the server has agreed', async () => {
  // Only the first call is refused. The second returns undefined, which counts as agreement, so
  // the same button must still work after a failure.
  const unbounce = vi.fn().mockRejectedValueOnce(lost)
  const notice = showModerator(ModBouncing, { user: { ...user, role: 'Member' } }, { user: { unbounce } })
  await press('Reactivate')
  expect(notice.text()).toContain('is bouncing - see logs')
  await press('Reactivate')
  // The call needs the `userid`, 13, not the `id` of the entry, 22.
  expect(unbounce).toHaveBeenLastCalledWith(13)
  expect(notice.text()).toContain("We'll try sending them mail again")
})
