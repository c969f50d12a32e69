/*
 * Tests the device features with the contacts and location plugins replaced by mocks, on a
 * pretended Android phone. Removing the bridge global in the middle of a test turns the same code
 * into a browser's, because the platform is looked up at each call.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { addToCalendar, canPickContact, findPosition, pickContact } from './facilities'

const { pick } = vi.hoisted(() => ({ pick: vi.fn() }))
vi.mock('@capacitor-community/contacts', () => ({ Contacts: { pickContact: pick } }))
vi.mock('@capacitor/geolocation', () => ({
  Geolocation: { getCurrentPosition: () => Promise.reject(new Error('denied')) },
}))

beforeEach(() => {
  pick.mockReset()
  vi.stubGlobal('Capacitor', { getPlatform: () => 'android' })
})
afterEach(() => vi.unstubAllGlobals())

it('gives the chosen person, without the entries that hold nothing', async () => {
  pick.mockResolvedValue({
    contact: {
      name: { display: 'Ada' },
      phones: [
        { type: 'mobile', number: '07700 900123' },
        { type: 'home', number: null },
      ],
    },
  })
  expect(await pickContact()).toEqual({
    displayName: 'Ada',
    phoneNumbers: [{ type: 'mobile', value: '07700 900123' }],
    emails: [],
  })
})

it('stops waiting when the address book is closed without a choice, and says when it is locked or fails', async () => {
  // This never settles, so only the return to the app can end the race in `pickContact`.
  pick.mockReturnValueOnce(new Promise(() => {}))
  const choice = pickContact()
  // The listener for the return is added in the same step as this call; an event sent earlier
  // would be missed.
  await vi.waitFor(() => expect(pick).toHaveBeenCalled())
  document.dispatchEvent(new Event('visibilitychange'))
  // Takes a real second, since `ANSWER_DELAY` runs on the real clock.
  expect(await choice).toBeUndefined()

  // A reason that mentions permission is replaced; the next one is passed on in the message.
  pick.mockRejectedValueOnce(new Error('Permission is required to access contacts.'))
  await expect(pickContact()).rejects.toThrow('Sorry, no permission')

  pick.mockRejectedValueOnce(new Error('Contact not found.'))
  await expect(pickContact()).rejects.toThrow('Sorry: error Contact not found.')
})

it('explains a feature that a browser lacks or the phone refuses', async () => {
  await expect(findPosition()).rejects.toThrow('your location')
  vi.stubGlobal('Capacitor', undefined)
  expect(canPickContact()).toBe(false)
  await expect(pickContact()).rejects.toThrow('no address book')
  const event = { title: '', description: '', start: new Date(), end: new Date() }
  await expect(addToCalendar(event)).rejects.toThrow('no calendar')
})
