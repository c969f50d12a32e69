import { expect, test as base, type BrowserContext, type Page } from '@playwright/test'
import type { PreviewServer } from 'vite'
import { textsOf } from '../../src/plugins/savedTexts'
import { typeLikeAPhone } from './phoneKeyboard'
import { startServer } from './startServer'

interface Sandbox {
  restart: (scale: number) => void
}

interface Options {
  /** How large the generated part of the network is. */
  scale: number
}

interface Fixtures {
  network: void
  /** Opens the app for another person, on a device of their own and in the same network. */
  openAs: (who: SignIn | 'visitor', path: string) => Promise<Page>
}

interface Server {
  server: PreviewServer
}

/** Each test has the built app, and a fresh sample network to itself. */
export const test = base.extend<Options & Fixtures, Server>({
  scale: [0, { option: true }],

  server: [
    async ({}, use, { project }) => {
      const server = await startServer({}, { compressed: project.name === 'bench' })
      await use(server)
      await server.close()
    },
    { scope: 'worker' },
  ],

  baseURL: async ({ server }, use) => {
    const address = server.httpServer.address()
    await use(`http://localhost:${typeof address === 'object' && address?.port}`)
  },

  context: async ({ context }, use) => {
    await use(context)
    // What a route still waits for doesn't matter any more.
    const routed = [context, ...context.pages()]
    await Promise.all(routed.map((one) => one.unrouteAll({ behavior: 'ignoreErrors' })))
  },

  openAs: async ({ browser }, use) => {
    const contexts: BrowserContext[] = []
    await use(async (who, path) => {
      const context = await browser.newContext()
      contexts.push(context)
      const page = await context.newPage()
      await (who === 'visitor' ? page.goto(path) : signIn(page, who, path))
      return page
    })
    await Promise.all(contexts.map((context) => context.close()))
  },

  page: async ({ page }, use, { project }) => {
    if (project.name === 'browser') typeLikeAPhone(page)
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

export type SignIn = 'moderator' | 'backup' | 'support' | 'admin' | 'member' | 'newcomer'

async function send(page: Page, method: string, path: string, data: object, headers = {}) {
  const answer = await page.request.post(`/api${path}`, {
    data,
    headers: { 'X-HTTP-Method-Override': method, ...headers },
  })
  return answer.json()
}

const openSession = (page: Page, who: SignIn) =>
  send(page, 'POST', '/session', { email: `${who}@sandbox.test`, password: 'sandbox' })

/** Runs in the page. It saves the state only while creating the database, so a later sign-out lasts. */
function saveState(texts: Record<string, string>) {
  if (location.hostname !== 'localhost' || window !== top) return
  const opening = indexedDB.open('tendrix')
  opening.onupgradeneeded = () => {
    const state = opening.result.createObjectStore('state')
    for (const [place, text] of Object.entries(texts)) state.put([place, text], place)
  }
  opening.onsuccess = () => opening.result.close()
}

/** The saved state of a device on which none of the app's occasional questions opens in the middle of a test. */
function justAsked() {
  const now = Date.now()
  return textsOf('misc', {
    values: { microvolunteeringlastask: now, lastaboutmeask: now, lastaffiliationask: now, cakeasked: true },
  })
}

/** Keeps the app's occasional questions from a visitor who is going to sign in. */
export const askNothing = (page: Page) => page.addInitScript(saveState, justAsked())

/**
 * Opens `path` as somebody who is signed in. A new page starts with a saved session, which is quick; a page that
 * already shows the app signs in through the dialog.
 */
export async function signIn(page: Page, who: SignIn = 'moderator', path = '/tendrix') {
  if (page.url() !== 'about:blank') return signInThroughDialog(page, who, path)
  const { user, persistent, session } = await openSession(page, who)
  const auth = { user: { ...user, persistent }, session, loggedInEver: true, userlist: [user.id] }
  await page.addInitScript(saveState, { ...textsOf('auth', auth), ...justAsked() })
  await page.goto(path)
  await page.locator('main').waitFor({ state: 'attached' })
}

export const questions = (page: Page) =>
  page.getByRole('dialog', { name: /confirm affiliation|some cake|your public profile/ })

/** Closes the questions that a new device gets, whenever one is in the way. */
async function dismissQuestions(page: Page) {
  const question = questions(page)
  const close = question.getByRole('button', { name: 'Close' }).first()
  // It may be closing by itself.
  await page.addLocatorHandler(question, () => close.click({ timeout: 2000 }).catch(() => {}))
}

/** Signs in as a person does, for tests that are about signing in. Opens `path` unless it is open. */
export async function signInThroughDialog(page: Page, who: SignIn = 'moderator', path = '/tendrix') {
  await dismissQuestions(page)
  if (!page.url().endsWith(path)) await page.goto(path)
  // Another dialog may be open, or open at once.
  const password = page.getByRole('dialog').getByRole('textbox', { name: 'password' })
  const login = page.getByRole('dialog').filter({ has: page.getByRole('textbox', { name: 'password' }) })
  // Until it has opened, a dialog below it takes the focus back.
  await expect(login.and(page.locator(':focus-within'))).toBeVisible()
  await login.getByLabel('Email address').fill(`${who}@sandbox.test`)
  await password.fill('sandbox')
  await password.press('Enter')
  await expect(login).toBeHidden()
}

const CONFIRMATION_SENT = 10

/** Sends a request as somebody else would, from another device. */
export async function actAs(page: Page, who: SignIn, method: string, path: string, data: object = {}) {
  const { persistent } = await openSession(page, who)
  const result = await send(page, method, path, data, {
    Authorization: `Velmo ${JSON.stringify(persistent)}`,
  })
  expect([0, CONFIRMATION_SENT], result.status).toContain(result.ret)
  return result
}
