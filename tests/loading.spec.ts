/*
 * Makes one request of a screen fail while the screen opens, checks that it admits this, then lets
 * the request through and tries again.
 */
import type { Route } from '@playwright/test'
import { expect, signIn, test } from './helpers/app'
import { crash } from './helpers/requests'

/**
 * Reports success but leaves out the data, so a screen that looks at ret alone would miss the
 * failure.
 */
const noPayload = (route: Route) => route.fulfill({ json: { ret: 0, status: 'Success' } })

const SCREENS = [
  { path: '/tendrix/message/101', request: /api\/message\?/, fail: crash, shows: /^OFFER:/ },
  { path: '/tendrix/admins', request: /api\/admin\?/, fail: noPayload, shows: 'Created' },
  { path: '/profile/5', request: /api\/messages\?/, fail: crash, shows: /active OFFER/ },
  { path: '/settings', request: /api\/session\?.*phone/, fail: noPayload, shows: 'Your Public Profile' },
]

for (const { path, request, fail, shows } of SCREENS) {
  test(`${path} says that it failed to load, and can be tried again`, async ({ page }) => {
    await page.route(request, fail)
    // This opens the screen as well, so the route has to be in place before it.
    await signIn(page, 'moderator', path)
    const failure = page.getByRole('alert').filter({ hasText: "this didn't load" })
    await expect(failure).toBeVisible()
    // A failed load must not pass for an empty or deleted record.
    await expect(page.getByText(/has been deleted|None at the moment|No ADMINs/)).toHaveCount(0)

    await page.unroute(request)
    await failure.getByRole('button', { name: 'Try again' }).click()
    await expect(page.getByText(shows).first()).toBeVisible()
    await expect(failure).toHaveCount(0)
  })
}
