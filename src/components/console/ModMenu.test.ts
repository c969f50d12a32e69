/*
 * Mounts the menu for people with different roles and permissions, and compares the entries and
 * the total with one set of waiting work.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import type { Me, Permission, SystemRole } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useFakeApi } from '@/testing/stores'
import ModMenu from './ModMenu.vue'
import { useMenu } from './useMenu'

/**
 * Sets up new stores for each call and returns the text of the menu's links, with each run of
 * white space made a single space.
 */
async function open(systemrole: SystemRole, permissions: Permission[]) {
  const pinia = useFakeApi({})
  const auth = useAuthStore()
  auth.setUser({ id: 1, displayname: 'Mo', systemrole, permissions } as Me)
  // The total of 99 matches no sum of the other counts, so a menu that merely copied it would
  // fail.
  auth.work = {
    pending: 3,
    pendingother: 0,
    socialactions: 2,
    popularposts: 5,
    spammerpendingadd: 4,
    happiness: 6,
    total: 99,
  }
  const routes = [{ path: '/tendrix/:section?/:queue?', component: {} }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  await router.push('/tendrix')
  const menu = mount(ModMenu, { props: { leaving: false }, global: { plugins: [pinia, router] } })
  return menu.findAll('a').map((entry) => entry.text().replace(/\s+/g, ' '))
}

it('adds up the waiting work, and respects permissions', async () => {
  const moderators = await open('Moderator', [])
  // Publicity adds 2 social actions and 5 popular posts. Spammers has no number here, as this
  // moderator lacks the SpamAdmin permission.
  expect(moderators).toEqual(expect.arrayContaining(['Pending 3 waiting', 'Publicity 7 waiting', 'Spammers']))
  expect(moderators).not.toEqual(
    expect.arrayContaining([expect.stringMatching(/Newsletter|Gift Aid|Support/)]),
  )

  const all = await open('Support', ['Newsletter', 'GiftAid', 'SpamAdmin'])
  expect(all).toEqual(expect.arrayContaining(['Newsletter', 'Gift Aid', 'Support', 'Spammers 4 waiting']))
})

// Pending 3 and Publicity 7 make 10, and SpamAdmin adds the 4 spammers. The 6 for happiness are in
// neither total.
it.each<[Permission[], number]>([
  [[], 10],
  [['SpamAdmin'], 14],
])('totals only the red badges that somebody with the permissions %j sees', async (permissions, total) => {
  await open('Moderator', permissions)
  // Called after open, so that it reads the work and the user set there.
  expect(useMenu().total.value).toBe(total)
})
