/*
 * Mounts the list of somebody's communities with joining dates counted back from now, so that the
 * limits in days hold whenever the tests run.
 */
import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import { dayjs } from '@/utils/dates'
import ModMemberships from './ModMemberships.vue'
import { press, showModerator } from '@/testing/screens'
import { useMembersStore } from '@/store/members'

const joined = (id: number, daysAgo: number, namedisplay = `Group ${id}`) => ({
  id,
  namedisplay,
  added: dayjs().subtract(daysAgo, 'day').toISOString(),
})

const rows = (user: object) => showModerator(ModMemberships, { user })

it('shows the three newest communities until the others are asked for', async () => {
  // The dates lie around the limit for red: 2 and 30 days ago are marked, 31 is not, which gives
  // two among the three shown.
  const part = rows({ memberof: [joined(1, 400), joined(2, 31), joined(3, 30), joined(4, 2)] })
  expect(part.findAll('strong').map((name) => name.text())).toEqual(['Group 4', 'Group 3', 'Group 2'])
  expect(part.findAll('.text-danger')).toHaveLength(2)
  await press('+1 groups')
  expect(part.text()).toContain('Group 1')
  expect(part.find('button').exists()).toBe(false)
})

it('lists the communities that somebody applied to, unless they are on them', () => {
  // The name of 33 characters is cut to 32 and three dots. Group 1 is both joined and applied to,
  // so it is listed once.
  const part = rows({ memberof: [joined(1, 400, 'x'.repeat(33))], applied: [joined(1, 401), joined(2, 3)] })
  expect(part.findAll('strong').map((name) => name.text())).toEqual([`${'x'.repeat(32)}...`, 'Group 2'])
  expect(rows({ applied: [joined(2, 3)] }).text()).toMatch(/Not on any communities.*Joined Group 2/)
})

it('leaves out a community from which the moderator has removed them', async () => {
  const part = rows({ id: 18, memberof: [joined(1, 400), joined(2, 3)] })
  useMembersStore().end({ userid: 18, groupid: 2 }, 'removed')
  // The store changes at once, but the page is drawn again only on the next tick.
  await nextTick()
  expect(part.findAll('strong').map((name) => name.text())).toEqual(['Group 1'])
})
