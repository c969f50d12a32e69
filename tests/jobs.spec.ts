/*
 * Exercises the job adverts in a browser: the list that a member reaches from their own posts,
 * narrowed by category and by place at a narrow and a wide screen, and the page of a single job.
 * The second test refuses requests to the jobs API itself, to tell a blocked request from a job
 * that is gone.
 */
import { expect, signIn, test } from './helpers/app'
import { playPhone } from './helpers/phone'

for (const width of [390, 1280]) {
  test(`a member follows the adverts beside the posts, and searches for jobs, at ${width} pixels`, async ({
    page,
  }) => {
    await page.setViewportSize({ width, height: 844 })
    await signIn(page, 'member', '/myposts')
    await expect(page.getByRole('link', { name: /Shop assistant/ })).toBeVisible()
    await page.getByRole('link', { name: /^(See more|View more jobs)$/ }).click()

    await expect(page.getByRole('heading', { name: 'Jobs near SB1 1AA' })).toBeVisible()
    await expect(page.getByRole('article')).toHaveCount(7)
    await expect(page.getByText('Earn £14 an hour, or £16 at night.')).toBeVisible()
    await page.getByLabel('Job category').selectOption('Catering')
    // An array asks for exactly as many headings as it holds, so the adverts of other categories
    // must have gone.
    await expect(page.getByRole('article').getByRole('heading')).toHaveText(['Cafe manager'])

    await page.getByLabel('Where are you looking?').fill('SB9 9ZZ')
    await expect(page.getByRole('heading', { name: 'Jobs near SB9 9ZZ' })).toBeVisible()
    await expect(page.getByText("We didn't find any jobs here.")).toBeVisible()
  })
}

test('a link to a job opens it although the click is not logged, and tells blocked from gone', async ({
  page,
}) => {
  const phone = await playPhone(page)
  let blocked = true
  // While blocked is true, each matching request gets a 403. Afterwards only those with 'link' in
  // their body still do, so the job loads while the logging of the click keeps failing.
  await page.route('**/api/jobs*', (route) =>
    blocked || route.request().postData()?.includes('link')
      ? route.fulfill({ status: 403 })
      : route.continue(),
  )
  await page.goto('/job/2')
  await expect(page.getByText(/AdBlocker/)).toBeVisible()
  blocked = false
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect
    .poll(() => phone.calls('AppLauncher.openUrl'))
    .toEqual([{ url: 'https://jobs.example.test/4002' }])
  await expect(page.getByRole('link', { name: 'Open the advert' })).toBeVisible()

  // blocked is false by now, so the page has to say that the job is gone and not name an ad
  // blocker.
  await page.goto('/job')
  await expect(page.getByText('Sorry, that job is no longer available.')).toBeVisible()
})
