import { expect, signIn, signInThroughDialog, test, type SignIn } from './helpers/app'
import { followLink } from './helpers/followLink'
import { expireSignIn } from './helpers/requests'

interface Place {
  who: SignIn
  path: string
  /** The buttons that lead from the page to a dialog. */
  press?: string[]
  /** The label of the field in which people write. */
  field: string
}

/** Where people write more than a word or two. A new dialog or form adds its line. */
const PLACES: Record<string, Place> = {
  'a note on a member': {
    who: 'moderator',
    path: '/tendrix/chats/review',
    press: ['Add note'],
    field: 'Line 1',
  },
  'a newsfeed thread': { who: 'member', path: '/chitchat', field: "What's going on in your world?" },
}

const TEXT = 'Half a thought'

for (const [name, { who, path, press = [], field }] of Object.entries(PLACES)) {
  test(`${name} stays until it is sent`, async ({ page }) => {
    const box = page.getByLabel(field).or(page.getByPlaceholder(field)).first()
    const dialog = page.getByRole('dialog').filter({ has: box })

    async function open() {
      for (const label of press) await page.getByRole('button', { name: label }).first().click()
    }
    async function expectText() {
      if (!(await box.isVisible())) await open()
      await expect(box).toHaveValue(TEXT)
    }

    await signIn(page, who, '/about')
    await followLink(page, path)
    await open()
    await box.fill(TEXT)

    if (press.length) {
      await dialog.getByRole('button', { name: 'Close', exact: true }).last().click()
      await expect(dialog).toHaveCount(0)
      await expectText()
    }

    await test.step('Back', async () => {
      if (!press.length) await followLink(page, '/about')
      await page.goBack()
      if (press.length) await expect(dialog).toHaveCount(0)
      await expectText()
    })

    await test.step('maintenance', async () => {
      await followLink(page, '/maintenance')
      await expect(box).toBeHidden()
      await page.goBack()
      await expectText()
    })

    await test.step('an expired sign-in', async () => {
      await page.route('**/api/**', expireSignIn, { times: 1 })
      await signInThroughDialog(page, who, path)
      await expectText()
    })
  })
}
