/*
 * Takes each row of `LONG_LISTS` through three tests: the time to its first card with the requests
 * this causes, the slow frames while scrolling, and the heap after many cards. Each test starts on
 * the row's `from` page and moves to the list inside the running app, so loading the app itself
 * isn't part of the time. A row's `prepare` runs before each of its tests.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../helpers/app'
import { LONG_LISTS, type LongList } from './longLists'
import { countSlowFrames, FRAMES, heapMegabytes, report, requestsDuring, SCALE, timeToShow } from './measure'
import { slowPhone } from './slowPhone'

const TRIES = 3

test.describe.configure({ timeout: 300_000 })
test.use({ scale: SCALE })

/** Scrolls from card to card until it has seen enough, or none has come for ten seconds; resolves to their number. */
function scrollThrough(page: Page, { card, upwards, limits }: LongList) {
  return page.evaluate(
    async ({ card, upwards, wanted }) => {
      let current: Element | undefined
      let count = 0
      let lastNew = performance.now()
      // Takes the gap between the two cards, whichever is higher. If the current card ends at 600
      // and the next starts at 620, the differences are 20 and a negative number, so the gap is 20
      // and the cards are adjacent.
      const isAdjacent = (next: Element) => {
        const [a, b] = [current!, next].map((element) => element.getBoundingClientRect())
        return Math.max(b!.top - a!.bottom, a!.top - b!.bottom) < 150
      }
      while (count < wanted && performance.now() - lastNew < 10_000) {
        const cards = [...document.querySelectorAll(card)]
        if (upwards) cards.reverse()
        // Starts at the first card. If the current one has been removed from the page, `indexOf`
        // gives -1, so the index is 0 again and counting goes on from the first card that is drawn
        // now.
        const next = cards[current ? cards.indexOf(current) + 1 : 0]
        // A jump to a card further on would skip those between that aren't drawn yet.
        if (next && (!current?.isConnected || isAdjacent(next) || performance.now() - lastNew > 500)) {
          current = next
          count++
          lastNew = performance.now()
        }
        // Repeated in each frame, also when no next card was found, because cards drawn meanwhile
        // can shift the current one.
        current?.scrollIntoView({ block: 'center', behavior: 'instant' })
        await new Promise(requestAnimationFrame)
      }
      return count
    },
    { card, upwards, wanted: limits.heap.afterCards },
  )
}

for (const list of LONG_LISTS) {
  const { name, address, who, from, card, limits } = list

  test.describe(name, () => {
    test.beforeEach(({ page }) => list.prepare?.(page))

    test('the first card, and the requests before scrolling', async ({ openAs }) => {
      const times: number[] = []
      let paths: string[] = []
      for (let attempt = 0; attempt < TRIES; attempt++) {
        const page = await openAs(who, from)
        // Requests of the start page that are still under way would otherwise be counted with
        // those of the list.
        await page.waitForLoadState('networkidle')
        await slowPhone(page)
        paths = await requestsDuring(page, async () => times.push(await timeToShow(page, address, card)))
        await page.close()
      }
      // Other work on the machine only ever adds time.
      report(`${name}, first card`, Math.min(...times), 'ms', limits.firstCardMs)
      // The label names each path once, but the figure includes repeats. `paths` holds the last
      // attempt only, unlike `times`.
      report(`${name}, requests (${[...new Set(paths)].join(' ')})`, paths.length, '', limits.requests)
    })

    test('slow frames while scrolling', async ({ page }) => {
      await signIn(page, who, from)
      await timeToShow(page, address, card)
      await slowPhone(page)
      report(`${name}, slow frames in ${FRAMES}`, await countSlowFrames(page, list), '', limits.slowFrames)
    })

    test('the heap after scrolling', async ({ page }) => {
      const { afterCards, megabytes } = limits.heap
      await signIn(page, who, from)
      await timeToShow(page, address, card)
      // A list that stopped early would have a small heap and pass, so the number of cards is
      // checked first.
      expect(await scrollThrough(page, list), 'cards drawn').toBeGreaterThanOrEqual(afterCards)
      report(`${name}, heap after ${afterCards} cards`, await heapMegabytes(page), 'MB', megabytes)
    })
  })
}
