// @vitest-environment jsdom

import { expect, it, vi } from 'vitest'
import { useAuthStore } from '@/store/auth'
import { useMembershipsStore } from '@/store/memberships'
import { lost, press, settle, showModerator } from '@/testing/screens'
import GroupHeader from './GroupHeader.vue'

const birchley = { id: 2, nameshort: 'Birchley', namedisplay: 'Birchley Trovana' }

/**
 * `group` is spread over the default community, so a case can replace even its id.
 */
const show = (group = {}, showJoin = true) =>
  showModerator(GroupHeader, { group: { ...birchley, ...group }, showJoin })

it('brings Join back after a failure', async () => {
  const header = show()
  const join = vi.spyOn(useMembershipsStore(), 'joinGroup').mockRejectedValue(lost)
  await press('Join this community')
  // This press needs the button to be back after the first rejection. The two equal calls expected
  // below show that both presses got through.
  await press('Join this community')
  expect(join.mock.calls).toEqual(Array(2).fill([{ userid: 1, groupid: 2 }, birchley]))
  expect(header.find('[aria-busy=true]').exists()).toBe(false)
})

it.each([
  ['its owner', { id: 1 }, true],
  ['a page that asks for none', {}, false],
])('offers neither Join nor Leave to %s', (_, group, showJoin) => {
  // The owner's case differs from the default only in the group's id, 1 in place of 2. The other
  // case keeps the group and turns `showJoin` off.
  expect(show(group, showJoin).text()).not.toMatch(/Join|Leave/)
})

it('sanitises the descriptions of the community and its sponsors', () => {
  const description = '<b>Hello</b><img src="x" onerror="alert(1)">'
  const header = show({ description, sponsors: [{ id: 1, name: 'Bakery', description }] })
  // One `b` comes from the community and one from the sponsor. Since both survive, the next check
  // can't pass merely because nothing was drawn.
  expect(header.findAll('b')).toHaveLength(2)
  expect(header.html()).not.toContain('onerror')
})

it('gives a visitor the mail address, and sends them to the join page', async () => {
  const header = show({ modsmail: 'volunteers@example.test' })
  // `show` mounts the header for a moderator, so the user is removed afterwards, and the header
  // needs time to redraw for a visitor.
  useAuthStore().setUser(null)
  await settle()
  expect(header.get('a[href^=mailto]').attributes('href')).toBe('mailto:volunteers@example.test')
  await press('Join this community')
  expect(header.vm.$route.path).toBe('/explore/join/2')
})
