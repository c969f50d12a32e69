/*
 * Checks which photo the advert takes from a member's posts, where it appears, and what is
 * recorded about it. The helper showAdvert mounts it with a server that would choose sofa.svg,
 * then sets the member's position and waits until everything has settled.
 */
import { expect, test, vi } from 'vitest'
import type { Message } from '@/records/message'
import { useAuthStore } from '@/store/auth'
import { lost, settle, showModerator } from '@/testing/screens'
import { heavyOfferPhoto } from './heavyOfferPhoto'
import LoveJunk from './LoveJunk.vue'

/**
 * Vitest moves vi.mock above the imports, so the function its factory uses has to be hoisted as
 * well.
 */
const openLink = vi.hoisted(() => vi.fn())
vi.mock('@/phone', async (original) => ({ ...(await original()), openLink }))

const LONDON = { lat: 51.51, lng: -0.13 }

/**
 * An open offer with a photo unless told otherwise: the fields in more come last and replace the
 * ones before them.
 */
const offer = (path: string, approxweight?: number, more: object = {}) =>
  ({ type: 'Offer', item: { name: 'Sofa', approxweight }, attachments: [{ path }], ...more }) as Message

async function showAdvert(position: object, messages: Message[] = []) {
  // Recording a click fails in every test here, so nothing may depend on its success.
  const bandit = {
    choose: vi.fn(async () => ({ variant: 'sofa.svg' })),
    shown: vi.fn(async () => {}),
    chosen: vi.fn(() => Promise.reject(lost)),
  }
  const message = { fetchMessages: vi.fn().mockResolvedValue({ messages }) }
  const advert = showModerator(LoveJunk, {}, { bandit, message })
  useAuthStore().setUser({ id: 1, displayname: 'Morwenna Ash', ...position })
  await settle()
  return { advert, bandit }
}

// A weight of exactly 10 is not heavy, and a missing one counts as 0. The wanted, taken and
// photoless posts weigh enough, and each fails on one other condition.
test('the photo is that of the first heavy item still on offer', () => {
  const posts = [
    offer('light', 10),
    offer('unweighed'),
    offer('wanted', 50, { type: 'Wanted' }),
    offer('taken', 50, { outcomes: [{ outcome: 'Taken' }] }),
    offer('no photo', 50, { attachments: [] }),
    offer('first', 10.5),
    offer('second', 50),
  ]
  expect(heavyOfferPhoto(posts)).toBe('first')
})

test.each([{ lat: 57.2, lng: -2.1 }, { lat: 54.6, lng: -5.93 }, { lat: 0, lng: 0 }, {}])(
  'at %o neither the advert nor its label shows, but the host is told',
  async (position) => {
    const { advert } = await showAdvert(position)
    expect(advert.text()).toBe('')
    // The event comes once with true although nothing is visible, so it doesn't prove that there
    // is an advert to see.
    expect(advert.emitted('update:shown')).toEqual([[true]])
  },
)

test("a member's own heavy item takes the place of the server's choice", async () => {
  const { advert, bandit } = await showAdvert(LONDON, [offer('/own.jpg', 30)])
  expect(advert.get('[title="Item picture"]').attributes('src')).toBe('/own.jpg')
  // With a photo of their own the server isn't asked at all, and the showing is recorded as
  // "personalised" instead of under a picture's name.
  expect(bandit.choose).not.toHaveBeenCalled()
  expect(bandit.shown.mock.calls).toEqual([[{ uid: 'lovejunk7', variant: 'personalised' }]])
})

test("the partner's page opens even when the click can't be recorded", async () => {
  const { advert, bandit } = await showAdvert(LONDON)
  await advert.get('a').trigger('click')
  expect(bandit.chosen).toHaveBeenCalledWith({ uid: 'lovejunk7', variant: 'sofa.svg' })
  expect(openLink).toHaveBeenCalledWith('https://clearance.sandbox.test/rubbish-clearance/')
})

test('the label goes with a picture that fails to load', async () => {
  const { advert } = await showAdvert(LONDON)
  expect(advert.text()).toContain('Advertisement')
  // The event is sent by hand in place of a real failed download.
  await advert.get('img').trigger('error')
  expect(advert.text()).toBe('')
})
