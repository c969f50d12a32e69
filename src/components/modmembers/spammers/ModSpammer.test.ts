/*
 * Mounts the spammer notice for a moderator and checks its wording, who is named as the reporter,
 * and the link for writing to them. The wording hangs on the collection, and the link also on the
 * permissions of the person looking.
 */
import { expect, it } from 'vitest'
import { useAuthStore } from '@/store/auth'
import ModSpammer from './ModSpammer.vue'
import { showModerator } from '@/testing/screens'

const byuser = { displayname: 'Bashir Reed', email: 'backup@sandbox.test' }

// The last column is what follows the address in the mail link: only a SpamAdmin who looks at a
// pending report gets a copy address.
it.each([
  ['PendingAdd', true, 'Unconfirmed Spammer: Sells', 'Reported by', '?cc=spammers@sandbox.test'],
  ['PendingAdd', false, 'Unconfirmed Spammer: Sells', 'Reported by', ''],
  ['Spammer', true, 'Confirmed Spammer: Sells', 'Added by', ''],
  ['Quarantined', true, 'Quarantined: Sells', 'Added by', ''],
])('%s, SpamAdmin %s: %s', async (collection, isAdmin, words, by, copy) => {
  const spammer = { collection, reason: 'Sells', byuser, byuserid: 2, added: '2024-03-04T10:00:00Z' }
  const part = showModerator(ModSpammer, { user: { displayname: 'Tom Barker', spammer } })
  const auth = useAuthStore()
  auth.setUser({ ...auth.user!, permissions: isAdmin ? ['SpamAdmin'] : [] })
  // The permissions are set after mounting, so Vue has to render again before the link is read.
  await part.vm.$nextTick()
  expect(part.text()).toContain(`Tom Barker ${words}`)
  expect(part.text()).toContain(by)
  expect(part.get('a').attributes('href')).toBe(`mailto:backup@sandbox.test${copy}`)
})

it('shows no number for a reporter whose account is gone', () => {
  const spammer = { collection: 'Spammer', reason: 'Sells', byuserid: null, added: '2024-03-04T10:00:00Z' }
  const part = showModerator(ModSpammer, { user: { displayname: 'Tom Barker', spammer } })
  // Only white space may stand between the two, so a printed "null" or id would fail.
  expect(part.text()).toMatch(/Added by\s+\d+ years ago/)
})
