/*
 * Finds out how much main thread time one change of a store costs, saving included, while the app
 * holds many posts and chats. The test writes the lists straight into the Pinia state of the
 * running app and lets the screen settle. It then runs the same rounds of pauses twice, first
 * without and then with the changes, and reports the difference for one round. Whatever the page
 * does on its own in those pauses thereby drops out, apart from chance variation.
 */
import { expect, signIn, test } from '../helpers/app'
import { report } from './measure'

const POSTS = 1000
const CHATS = 100
const MESSAGES = 20
// Text that somebody types is saved at once, records in a pause of a second.
const CHANGES = [
  { store: 'misc', rounds: 40, pause: 50, limit: 5 },
  { store: 'messages', rounds: 8, pause: 1500, limit: 100 },
]

test(`what a change costs with ${POSTS} posts and ${CHATS} chats held`, async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  await expect(page.getByRole('article').first()).toBeVisible()

  await page.evaluate(
    ([posts = 0, chats = 0, messages = 0]) => {
      // Vue keeps the app on the element that it is mounted on, which gives the test the same
      // Pinia as the page.
      const app = document.querySelector('#app') as unknown as {
        __vue_app__: { config: { globalProperties: never } }
      }
      const { $pinia } = app.__vue_app__.config.globalProperties as {
        $pinia: { state: { value: Record<string, Record<string, object>> } }
      }
      const { state } = $pinia
      const time = new Date().toISOString()
      const text = 'Solid oak, five shelves, in very good condition. '.repeat(10)
      const many = <Entry>(count: number, make: (id: number) => Entry) =>
        Object.fromEntries(Array.from({ length: count }, (_, n) => [n + 1, make(n + 1)]))

      state.value.messages!.list = many(posts, (id) => ({
        id,
        type: 'Offer',
        subject: `OFFER: Bookcase ${id}`,
        textbody: text,
        arrival: time,
        addedToStore: Date.now(),
        groups: [{ id, groupid: 1, collection: 'Approved', arrival: time }],
        fromuser: {
          id,
          displayname: `Member ${id}`,
          messagehistory: many(10, (n) => ({ id: n, subject: text.slice(0, 40) })),
        },
      }))
      state.value.chats!.list = many(chats, (id) => ({
        id,
        name: `Chat ${id}`,
        lastdate: time,
        addedToStore: Date.now(),
      }))
      // Pinia creates a store's state when the store is first used, so this one may not exist yet.
      if (state.value.chatmessages) {
        // The inner keys start at 1 in every chat, but the ids differ between chats: message 5 of
        // chat 2 has the id 2005.
        state.value.chatmessages.messages = many(chats, (chat) =>
          many(messages, (id) => ({
            id: chat * 1000 + id,
            chatid: chat,
            message: text.slice(0, 120),
            date: time,
          })),
        )
      }
    },
    [POSTS, CHATS, MESSAGES],
  )

  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Performance.enable')
  const busy = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics')
    // `TaskDuration` is a running total in seconds, so two readings are subtracted to get a
    // period.
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
  }
  /** The time that the main thread works while something happens again and again. */
  const cost = async ({ store, rounds, pause }: (typeof CHANGES)[number], change: boolean) => {
    const before = await busy()
    await page.evaluate(
      async ({ name, rounds, pause, really }) => {
        const app = document.querySelector('#app') as unknown as {
          __vue_app__: { config: { globalProperties: never } }
        }
        const { $pinia } = app.__vue_app__.config.globalProperties as {
          $pinia: { _s: Map<string, Record<string, (value: object) => void>> }
        }
        for (let n = 0; n < rounds; n++) {
          if (really && name === 'misc')
            $pinia._s.get('misc')!.set!({ key: 'chatdraft', value: `Hello ${n}` })
          // Rounds 0 to 7 remove the posts 1 to 8, so each round has a post to remove.
          if (really && name === 'messages') $pinia._s.get('messages')!.removeFromCache!({ id: n + 1 })
          await new Promise((resolve) => setTimeout(resolve, pause))
        }
      },
      { name: store, rounds, pause, really: change },
    )
    return ((await busy()) - before) / rounds
  }

  // Let the screen finish drawing the new state.
  await page.waitForTimeout(3000)

  for (const change of CHANGES) {
    const idle = await cost(change, false)
    const each = (await cost(change, true)) - idle
    report(`main thread time for a change of ${change.store} and saving it`, each, 'ms', change.limit)
    // Without this, changes that cause no work would pass the limit above.
    expect(each, 'something is saved').toBeGreaterThan(0)
  }
})
