import type { Page } from '@playwright/test'
import { actAs, expect, signIn, test } from './app'

const QUEUE = '/tendrix/messages/pending'

const button = (page: Page, id: number, name: string) =>
  page.locator(`#post-${id}`).getByRole('button', { name, exact: true })

/** Scrolls through the first screens of the queue, and lists each position where a thumb could go wrong. */
async function findMisplacedButtons() {
  const faults: string[] = []
  for (let y = 0; y < 3500; y += 70) {
    scrollTo(0, y)
    await new Promise(requestAnimationFrame)
    const near = [...document.querySelectorAll('article')].filter((card) => {
      const bar = card.querySelector('.action-bar')?.getBoundingClientRect()
      if (!bar || bar.top > innerHeight) return false
      if (card.querySelector('.text')!.getBoundingClientRect().bottom > bar.top)
        faults.push(`${y}: covers text`)
      return bar.top > innerHeight / 4
    })
    if (near.length > 1) faults.push(`${y}: two bars`)
  }
  return faults
}

for (const viewport of [
  { width: 390, height: 844 },
  { width: 360, height: 640 },
]) {
  test(`at ${viewport.width} pixels, buttons follow their post and stay where they are`, async ({ page }) => {
    await page.setViewportSize(viewport)
    await signIn(page, 'moderator', QUEUE)
    await expect(page.locator('#post-101').getByText('Solid oak')).toBeInViewport({ ratio: 1 })
    await expect(page.locator('#post-101').getByAltText('Photo').first()).toBeInViewport()

    const approve = button(page, 101, 'Approve')
    await approve.scrollIntoViewIfNeeded()
    const place = await approve.boundingBox()
    await button(page, 101, 'More').click()
    await expect(button(page, 101, 'Spam')).toBeInViewport()
    expect(await approve.boundingBox()).toEqual(place)
    await button(page, 101, 'Less').click()

    expect(await page.evaluate(findMisplacedButtons)).toEqual([])
  })
}

test('a long link wraps, and hides nothing of the text after it', async ({ page }) => {
  const textbody = `https://shop.example.test/${'a'.repeat(200)} I am asking 50 pounds`
  await actAs(page, 'backup', 'PATCH', '/message', { id: 101, textbody })
  await signIn(page, 'moderator', QUEUE)
  await expect(page.getByText('I am asking 50 pounds')).toBeInViewport({ ratio: 1 })
  expect(await page.evaluate(() => document.documentElement.scrollWidth - innerWidth)).toBe(0)
})

for (const name of ['Delete', 'Spam']) {
  test(`${name} leaves a post alone that a colleague has approved meanwhile`, async ({ page }) => {
    await signIn(page, 'moderator', QUEUE)
    await button(page, 101, 'More').click()
    await button(page, 101, name).click()
    await actAs(page, 'backup', 'POST', '/message', { id: 101, action: 'Approve', groupid: 1 })
    await page
      .getByRole('dialog')
      .getByRole('button', { name: /Confirm|Delete|Spam/ })
      .click()

    await expect(page.getByText('Another volunteer has approved this post meanwhile.')).toBeVisible()
    await expect(page.locator('#post-101')).toHaveCount(0)
    const { message } = await actAs(page, 'backup', 'GET', '/message', { id: 101 })
    expect(message.groups).toMatchObject([{ collection: 'Approved' }])
  })
}

test('a post is not saved without its item', async ({ page }) => {
  await signIn(page, 'moderator', QUEUE)
  await button(page, 101, 'Edit').last().click()
  await page.getByLabel('Item:').fill(' ')
  await expect(page.getByText('Please say what the item is')).toBeVisible()
  await expect(button(page, 101, 'Save')).toBeDisabled()
})
