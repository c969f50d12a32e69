import { expect, test as base, type Page } from '@playwright/test'
import { preview, type PreviewServer } from 'vite'

interface Sandbox {
  restart: (scale: number) => void
}

interface Options {
  /** How large the generated part of the network is. */
  scale: number
}

interface Server {
  server: PreviewServer
}

/** Each test has the built app, and a fresh sample network to itself. */
export const test = base.extend<Options & { network: void }, Server>({
  scale: [0, { option: true }],

  server: [
    async ({}, use) => {
      const server = await preview({ logLevel: 'error', preview: { port: 0, strictPort: false } })
      await use(server)
      await server.close()
    },
    { scope: 'worker' },
  ],

  baseURL: async ({ server }, use) => {
    const address = server.httpServer.address()
    await use(`http://localhost:${typeof address === 'object' && address?.port}`)
  },

  // What a moderator is asked now and then is put off, unless a test is about it.
  page: async ({ page }, use) => {
    const question = page.getByRole('dialog', { name: /confirm affiliation|some cake/ })
    await page.addLocatorHandler(question, () =>
      question
        .getByRole('button', { name: /^(Not now|Close)$/ })
        .last()
        .click(),
    )
    await use(page)
  },

  network: [
    async ({ server, scale }, use) => {
      const plugin = server.config.plugins.find(({ name }) => name === 'sandbox')!
      ;(plugin.api as Sandbox).restart(scale)
      await use()
    },
    { auto: true },
  ],
})

export { expect }

type SignIn = 'moderator' | 'backup' | 'support' | 'admin' | 'member' | 'newcomer'

/** Signs in on a page of the app, which is opened unless it is on show. */
export async function signIn(page: Page, who: SignIn = 'moderator', path = '/tendrix') {
  if (!page.url().endsWith(path)) await page.goto(path)
  await page.getByLabel('Email address').fill(`${who}@sandbox.test`)
  await page.getByRole('textbox', { name: 'password' }).fill('sandbox')
  await page.getByRole('textbox', { name: 'password' }).press('Enter')
  // Another dialog may open at once.
  const login = page.getByRole('dialog').filter({ has: page.getByLabel('Email address') })
  await expect(login).toBeHidden()
}

const CONFIRMATION_SENT = 10

/** Sends a request as somebody else would, from another device. */
export async function actAs(page: Page, who: SignIn, method: string, path: string, data: object = {}) {
  const send = async (verb: string, to: string, body: object, headers = {}) => {
    const answer = await page.request.post(`/api${to}`, {
      data: body,
      headers: { 'X-HTTP-Method-Override': verb, ...headers },
    })
    return answer.json()
  }
  const { persistent } = await send('POST', '/session', { email: `${who}@sandbox.test`, password: 'sandbox' })
  const result = await send(method, path, data, { Authorization: `Velmo ${JSON.stringify(persistent)}` })
  expect([0, CONFIRMATION_SENT], result.status).toContain(result.ret)
  return result
}
