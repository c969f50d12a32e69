/*
 * Follows a Gift Aid declaration through consent, saving and removal, against a fake client. The
 * helper showForm opens the form with a stored declaration, or with none if no period is given,
 * and returns the steps a person would take. Its submit waits until everything has settled, so a
 * test that looks at a save in progress has to hold back the client's answer.
 */
import { expect, test, vi } from 'vitest'
import { OutcomeUnknownError } from '@/api/errors'
import { lost, press, settle, showModerator } from '@/testing/screens'
import { later } from '@/testing/stores'
import GiftAidForm from './GiftAidForm.vue'

const DETAILS = { fullname: 'Joan Pike', homeaddress: '7 High Street' }

function showForm(period?: string) {
  const giftaid = { get: vi.fn(), save: vi.fn(async () => {}), remove: vi.fn(async () => {}) }
  const stored = period && { ...DETAILS, period }
  const form = showModerator(GiftAidForm, { stored }, { giftaid, address: { fetch: async () => [] } })
  const consent = (on: boolean) => form.get('[role=switch]').setValue(on)

  async function fillIn() {
    await form.get('[placeholder="Your full name"]').setValue(DETAILS.fullname)
    await form.get('textarea').setValue(DETAILS.homeaddress)
  }

  async function submit() {
    await form.get('form').trigger('submit')
    await settle()
  }

  return { form, giftaid, consent, fillIn, submit }
}

// A stored consent comes back as it was. A stored No has no earlier consent to return to, so
// switching it on gives Past4YearsAndFuture.
test.each([
  ['This', 'This'],
  ['Future', 'Future'],
  ['Declined', 'Past4YearsAndFuture'],
])('switching the consent of "%s" off and on gives "%s"', async (stored, period) => {
  const { giftaid, consent, submit } = showForm(stored)
  await consent(false)
  await consent(true)
  await submit()
  expect(giftaid.save).toHaveBeenCalledWith({ ...DETAILS, period })
})

test('somebody who declines can still enter their name and address', async () => {
  const { form, giftaid, consent, fillIn, submit } = showForm()
  await consent(false)
  await fillIn()
  // A No that isn't stored yet leaves the fields on show; the next test finds them gone when it
  // is.
  expect(form.find('textarea').exists()).toBe(true)
  await submit()
  expect(giftaid.save).toHaveBeenCalledWith({ ...DETAILS, period: 'Declined' })
})

test('a No stays a No after a removal', async () => {
  const { form, giftaid, fillIn, submit } = showForm('Declined')
  expect(form.find('textarea').exists()).toBe(false)
  // The removal brings the fields back but must not switch the consent on, or the next save would
  // record a Yes nobody gave.
  await press('Remove Gift Aid Consent')
  await fillIn()
  await submit()
  expect(giftaid.save).toHaveBeenCalledWith({ ...DETAILS, period: 'Declined' })
})

test('the thank-you goes after a failed save and after a removal', async () => {
  const { form, giftaid, submit } = showForm('Past4YearsAndFuture')
  await submit()
  // Only the next save fails. The one after it succeeds and brings back the thank-you that the
  // removal must clear.
  giftaid.save.mockRejectedValueOnce(lost)
  await submit()
  expect(form.text()).not.toContain('We have saved')
  await submit()
  expect(form.text()).toContain('We have saved')
  await press('Remove Gift Aid Consent')
  expect(form.text()).not.toContain('We have saved')
})

test('while a consent is being saved it can be neither changed nor removed', async () => {
  const { form, giftaid, consent, submit } = showForm('Past4YearsAndFuture')
  // Gives a promise and the function that fulfils it, so the save stays open until accept is
  // called.
  const [answer, accept] = later<void>()
  giftaid.save.mockReturnValueOnce(answer)
  await submit()
  await press('Remove Gift Aid Consent')
  expect(giftaid.remove).not.toHaveBeenCalled()
  expect(form.get('[role=switch]').attributes()).toHaveProperty('disabled')

  accept()
  await settle()
  expect(form.text()).toContain('We have saved')
  // The switch works again once the save is done, and using it clears a message that no longer
  // fits what is on the screen.
  await consent(false)
  expect(form.text()).not.toContain('We have saved')
})

const PERIOD = 'Past4YearsAndFuture'

// The middle value is what the server holds when it is asked afterwards. A save counts as done if
// the stored period is the one that was sent, a removal if nothing is stored; otherwise the form
// leaves the outcome open. The id comes only from the server and must not make the two look
// different.
test.each([
  ['save', { ...DETAILS, period: PERIOD, id: 3 }, 'We have saved'],
  ['save', { ...DETAILS, period: 'Declined', id: 3 }, 'this may have gone through'],
  ['remove', undefined, 'We have removed'],
  ['remove', { ...DETAILS, period: PERIOD, id: 3 }, 'this may have gone through'],
] as const)('after a lost answer to "%s" it says what the server holds', async (change, stored, text) => {
  const { form, giftaid, submit } = showForm(PERIOD)
  giftaid[change].mockImplementationOnce(async () => {
    // Set up inside the failing call, so that no earlier request can use up this one answer.
    giftaid.get.mockResolvedValueOnce(stored)
    throw new OutcomeUnknownError()
  })
  await (change === 'save' ? submit() : press('Remove Gift Aid Consent'))
  expect(form.text()).toContain(text)
})
