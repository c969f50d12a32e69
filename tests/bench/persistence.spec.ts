import { expect, signIn, test } from '../helpers/app'
import { report } from './measure'

const POSTS = 1000
const CHATS = 100
const MESSAGES = 20
const ROUNDS = 40

test(`what a change costs with ${POSTS} posts and ${CHATS} chats held`, async ({ page }) => {
  await signIn(page, 'moderator', '/tendrix/messages/pending')
  await expect(page.getByRole('article').first()).toBeVisible()

  await page.evaluate(
    ([posts = 0, chats = 0, messages = 0]) => {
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
        ...{ id, type: 'Offer', subject: `OFFER: Bookcase ${id}`, textbody: text, arrival: time },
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
      if (state.value.chatmessages) {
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
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
  }
  /** The time that the main thread works while something happens again and again. */
  const cost = async (store: string, change: boolean) => {
    const before = await busy()
    await page.evaluate(
      async ([name, rounds, really]) => {
        const app = document.querySelector('#app') as unknown as {
          __vue_app__: { config: { globalProperties: never } }
        }
        const { $pinia } = app.__vue_app__.config.globalProperties as {
          $pinia: { _s: Map<string, Record<string, (value: object) => void>> }
        }
        for (let n = 0; n < (rounds as number); n++) {
          if (really && name === 'misc')
            $pinia._s.get('misc')!.set!({ key: 'chatdraft', value: `Hello ${n}` })
          if (really && name === 'messages') $pinia._s.get('messages')!.removeFromCache!({ id: n + 1 })
          await new Promise((resolve) => setTimeout(resolve, 50))
        }
      },
      [store, ROUNDS, change] as const,
    )
    return (await busy()) - before
  }

  // Let the screen finish drawing the new state.
  await page.waitForTimeout(3000)

  for (const store of ['misc', 'messages']) {
    const idle = await cost(store, false)
    const each = ((await cost(store, true)) - idle) / ROUNDS
    report(`main thread time for a change of ${store}`, each, 'ms', 5)
  }
})
