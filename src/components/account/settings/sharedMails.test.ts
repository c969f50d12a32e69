/*
 * Checks when communities count as having the same mail settings.
 */
import { expect, it } from 'vitest'
import { sharedMails } from './sharedMails'

const daily = { emailfrequency: 24, eventsallowed: true, volunteeringallowed: true }

// `active` differs in the first row but is no mail setting, so it is ignored. Without any settings
// the result is an empty object, as undefined means that communities differ.
it.each([
  ['communities that agree', [daily, { ...daily, active: 0 as const }], daily],
  ['communities that differ', [daily, { ...daily, emailfrequency: 0 }], undefined],
  ['one that has no settings yet', [undefined, daily], daily],
  ['none with settings', [undefined], {}],
])('finds what is shared by %s', (_, settings, shared) => {
  expect(sharedMails(settings.map((mysettings) => ({ mysettings })))).toEqual(shared)
})
