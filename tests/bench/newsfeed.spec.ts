/*
 * Measures the newsfeed in two situations: opened normally and scrolled to 300 threads before a
 * reply is typed, and opened at one reply in a thread of 400. Both sign in on another page and let
 * its requests end, then go to the feed inside the running app on the slowed phone.
 */
import { actAs, signIn, test } from '../helpers/app'
import { keystrokeTime, report, requestsDuring, SCALE, timeToShow } from './measure'
import { slowPhone } from './slowPhone'

test.describe.configure({ timeout: 240_000 })
test.use({ scale: SCALE })

const THREADS = 300
const REPLIES = 400

test('opening the feed, and typing a reply after 300 threads', async ({ page }) => {
  await requestsDuring(page, () => signIn(page, 'member', '/settings'))
  await slowPhone(page)

  const opening = await requestsDuring(page, async () => {
    report('first thread', await timeToShow(page, '/chitchat', 'main article'), 'ms', 1500)
  })
  report(`requests (${opening.join(' ')})`, opening.length, '', 6)

  const threads = page.locator('[id^=thread-]')
  const threadsOnOpening = await threads.count()
  const scrolling = await requestsDuring(page, () =>
    page.waitForFunction(
      (wanted) => {
        // The condition is checked again and again, so each check also scrolls to the present
        // bottom, where the feed has to load more.
        scrollTo(0, document.body.scrollHeight)
        return document.querySelectorAll('[id^=thread-]').length >= wanted
      },
      THREADS,
      { timeout: 180_000 },
    ),
  )
  // Counts ten threads to a page: growing from 10 to 300 makes 29 pages. These are subtracted
  // below, so the figure holds only the requests that come on top of them.
  const pages = Math.ceil(((await threads.count()) - threadsOnOpening) / 10)
  report(
    'requests beyond the pages, polling aside',
    scrolling.filter((path) => /newsfeed|user|profile/.test(path)).length - pages,
    '',
    2,
  )

  const box = page.getByRole('textbox', { name: 'Comment' }).last()
  await box.fill('Hello ')
  report('a keystroke', await keystrokeTime(page.locator('textarea:focus'), 'and thanks @Mel'), 'ms', 50)
})

test('opening a long thread at one of its replies', async ({ page }) => {
  const write = (message: string, replyto?: number) =>
    actAs(page, 'backup', 'POST', '/newsfeed', { message, replyto })
  const { id: thread } = await write('What have you found here?')
  const ids: number[] = []
  // Written one after another, so `ids` keeps the order of writing. The reply opened below,
  // `ids[200]`, has 200 replies before it and 199 after it.
  while (ids.length < REPLIES) ids.push((await write('A lamp, and friends.', thread)).id)

  await requestsDuring(page, () => signIn(page, 'member', '/settings'))
  await slowPhone(page)
  const id = ids[REPLIES / 2]
  report('the reply', await timeToShow(page, `/chitchat/${id}`, `#reply-${id}`), 'ms', 1000)
})
