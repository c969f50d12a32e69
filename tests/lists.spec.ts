/*
 * Scrolls boxes of numbered records and checks which ones are in the document, on screen or held
 * back. The steps share one page and build on each other: the last one relies on how far the cards
 * and the chat were scrolled before it.
 */
import type { Locator } from '@playwright/test'
import { expect, test } from './helpers/controls'

/**
 * Rounded because positions can be fractions. The row must be visible, as there is no box to
 * measure otherwise.
 */
const topOf = async (row: Locator) => Math.round((await row.boundingBox())!.y)
/**
 * The browser stops at the end of the box, so its full height is always far enough.
 */
const scrollToEnd = (box: Locator, direction = 1) =>
  box.evaluate((element, sign) => element.scrollTo(0, sign * element.scrollHeight), direction)

test('lists load as their box scrolls, and new records move nothing', async ({ page, section }) => {
  const lists = section('PagedLists')
  const text = (words: string) => lists.getByText(words, { exact: true })

  await test.step('records in memory come a page at a time', async () => {
    const box = lists.getByRole('group', { name: 'In memory' })
    await box.scrollIntoViewIfNeeded()
    await expect(text('Row 170')).toBeAttached()
    await expect(text('Row 150')).toHaveCount(0)
    await scrollToEnd(box)
    await expect(text('Row 150')).toBeAttached()
  })

  await test.step('only cards near the view are drawn', async () => {
    const box = lists.getByRole('group', { name: 'Cards' })
    await expect(text('Card 200')).toBeVisible()
    await expect(text('Card 181')).toHaveCount(0)
    await scrollToEnd(box)
    await expect(text('Card 180')).toBeAttached()
    // Cards far from the view are taken out again, so 200 goes once 180 is drawn.
    await expect(text('Card 200')).toHaveCount(0)
  })

  const chat = lists.getByRole('log')
  await test.step('a chat opens at its newest message and grows upwards without a jump', async () => {
    await chat.scrollIntoViewIfNeeded()
    await expect(text('Message 200')).toBeInViewport()
    const before = await text('Message 161').evaluate((row) => {
      const box = row.closest('[role=log]')!
      // This box counts from its newest end, so older messages lie at negative offsets. The
      // position is read in the same call as the scroll, before older messages can be added.
      box.scrollTo(0, -box.scrollHeight)
      return Math.round(row.getBoundingClientRect().y)
    })
    await expect(text('Message 160')).toBeAttached()
    expect(await topOf(text('Message 161'))).toBe(before)
  })

  await test.step('a new message waits while older ones are read, and comes at once at the bottom', async () => {
    const add = lists.getByRole('button', { name: 'Add a record' })
    await add.click()
    await chat.getByRole('button', { name: 'Show 1 new message' }).click()
    await expect(text('Message 201')).toBeInViewport()
    await add.click()
    await chat.scrollIntoViewIfNeeded()
    await expect(text('Message 202')).toBeInViewport()
    // The cards are still scrolled away from their start, so both new records wait there, while
    // the chat showed the second at once.
    await expect(page.getByRole('button', { name: 'Show 2 new cards' })).toBeVisible()
  })

  await expect(text('There is nothing here.')).toBeVisible()
  await text('There is nothing here.').scrollIntoViewIfNeeded()
  await expect(lists.getByRole('button', { name: 'Try again' })).toBeVisible()
})
