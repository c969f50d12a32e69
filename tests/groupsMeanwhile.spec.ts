/*
 * Checks what a moderator's pages show after somebody else has changed the work, a role or a
 * community. The other person acts through actAs while the page stays open, and where time has to
 * pass, an installed clock is skipped forward instead of waiting. The tests move with links and
 * not with fresh loads, since a load would read everything anew and hide a stale page.
 */
import type { Route } from '@playwright/test'
import { actAs, expect, signIn, test } from './helpers/app'
import { button } from './helpers/buttons'
import { installClock } from './helpers/clock'
import { followLink } from './helpers/followLink'
import { beforeRereading } from './helpers/requests'

/** What the pages say of Ashcombe once colleagues have worked there. */
const COUNTS = [
  ['/tendrix/messages/pending', 'Ashcombe Trovana (12) (1)'],
  ['/tendrix/messages/edits', 'Ashcombe Trovana (1)'],
  ['/tendrix/members/related', 'Ashcombe Trovana (1)'],
  ['/tendrix/admins', 'Ashcombe Trovana'],
] as const

const LOST_ROLE = "You don't moderate this post's community any more."

/**
 * Passes on the server's real answer with groupwork taken out, so the page has to get its counts
 * in another way.
 */
async function withoutGroupWork(route: Route) {
  const response = await route.fetch()
  const { groupwork, ...json } = await response.json()
  await route.fulfill({ response, json })
}

for (const [server, sendsCounts] of [
  ['', true],
  [', also if they come only with the communities', false],
] as const) {
  test(`each community's counts follow what colleagues do while another page is open${server}`, async ({
    page,
  }) => {
    const clock = await installClock(page)
    if (!sendsCounts) await page.route('**/api/session?*', withoutGroupWork)
    // The first read of the communities must be over before the recording below starts, or it
    // would be mistaken for a later one.
    const groupsRead = page.waitForResponse(/\/session\?.*=groups/)
    await signIn(page, 'moderator', '/tendrix/logs')
    await groupsRead
    const read: string[] = []
    page.on('request', (request) => read.push(...new URL(request.url()).searchParams.values()))

    // Each of these four actions takes work away from one of the pages in COUNTS. The admin was
    // the last there, so that entry ends up without a number.
    await actAs(page, 'backup', 'POST', '/message', { id: 101, groupid: 1, action: 'Approve' })
    await actAs(page, 'backup', 'POST', '/message', { id: 131, action: 'ApproveEdits' })
    await actAs(page, 'backup', 'DELETE', '/merge', { user1: 5, user2: 8 })
    await actAs(page, 'backup', 'DELETE', '/admin', { id: 1 })
    await clock.skip(31_000)
    for (const [path, text] of COUNTS) {
      await followLink(page, path)
      const option = page.getByLabel('Community').first().getByRole('option', { name: 'Ashcombe' })
      await clock.skip(1000)
      await expect(option).toHaveText(text)
    }
    // The communities are read again only if the session's answer lacks the counts.
    expect(read.includes('groups')).toBe(!sendsCounts)
  })
}

test('whoever becomes a moderator finds the work at once, and loses it with the role', async ({ page }) => {
  const clock = await installClock(page)
  const setRole = (role: string) =>
    actAs(page, 'moderator', 'PATCH', '/memberships', { userid: 6, groupid: 1, role })
  // The newcomer joins as an ordinary member first, so that there is a membership whose role can
  // change.
  await actAs(page, 'newcomer', 'PUT', '/memberships', { userid: 6, groupid: 1 })
  await signIn(page, 'newcomer')
  const beginner = page.getByText("You don't moderate a community yet")
  await expect(beginner).toBeVisible()

  await setRole('Moderator')
  await clock.skip(31_000)
  await expect(beginner).toBeHidden()
  await followLink(page, '/tendrix/messages/pending')
  const approve = page.getByRole('button', { name: 'Approve' })
  await expect(approve.first()).toBeVisible()

  await setRole('Member')
  // The buttons must go even while the pointer rests on one of them.
  await approve.first().hover()
  await clock.skip(12_000)
  await expect(approve).toHaveCount(0)
  await expect(page.getByText(LOST_ROLE)).toBeVisible()
})

test('whoever has lost their role is told so when they decide about a post', async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  const post = page.locator('#post-101')
  await button(post, 'More').click()
  // The page was opened while the role still held, so it still offers Hold. The message has to
  // come from the attempt.
  await beforeRereading(page, async () => {
    await actAs(page, 'support', 'PATCH', '/memberships', { userid: 1, groupid: 1, role: 'Member' })
    await button(post, 'Hold').click()
  })
  await expect(page.getByText(LOST_ROLE)).toBeVisible()
})

test('the dashboard no longer names what communities lack once somebody has put it right', async ({
  page,
}) => {
  const clock = await installClock(page)
  await signIn(page)
  const notices = page.getByText(/missing taglines or profile pictures|has become unlinked/)
  // Both notices must be there first, or their absence at the end would mean nothing. Each of the
  // two changes below removes one.
  await expect(notices).toHaveCount(2)
  await followLink(page, '/tendrix/logs')
  await actAs(page, 'support', 'POST', '/group', { id: 1, uid: 2, action: 'RemoveFacebook' })
  await actAs(page, 'support', 'PATCH', '/group', { id: 2, profile: 1 })
  await clock.skip(2000)
  await page.goBack()
  await expect(notices).toHaveCount(0)
})
