/*
 * Runs whatToAsk over a table of people and situations. The defaults describe a member who has
 * accepted and joined long ago, so a row states only what changes the outcome.
 */
import { expect, it } from 'vitest'
import { whatToAsk } from './whatToAsk'

const hoursAgo = (hours: number) => Date.now() - hours * 3_600_000
/**
 * 188 hours are 7 days and 20 hours, which counting in whole days cuts to 7, still a newcomer. 194
 * hours are 8 days and 2 hours, just past the limit.
 */
const added = (hours: number) => new Date(hoursAgo(hours)).toISOString()

it.each([
  ['somebody who has accepted', {}, {}, 'task'],
  ['somebody who was never invited', { trustlevel: null }, {}, 'invitation'],
  ['somebody who has declined', { trustlevel: 'Declined' }, {}, 'verified'],
  ['somebody excluded', { trustlevel: 'Excluded' }, {}, 'verified'],
  ['somebody excluded, when forced', { trustlevel: 'Excluded' }, { force: true }, 'verified'],
  ['somebody whose groups have no tasks', { microvolunteering: false }, { force: true }, 'nothing'],
  ['an account of 7 days and 20 hours', { added: added(188) }, {}, 'nothing'],
  ['an account of 8 days', { added: added(194) }, {}, 'task'],
  ['a new account, when forced', { added: added(1), trustlevel: null }, { force: true }, 'task'],
  ['the console', {}, { modMode: true }, 'verified'],
  ['the hour after a task', {}, { lastAsk: hoursAgo(0.9), force: true }, 'verified'],
  ['a later hour', {}, { lastAsk: hoursAgo(1.1) }, 'task'],
] as const)('decides for %s', (_, person, situation, step) => {
  // `person` comes last, so that its null or false replaces a default.
  const me = { added: added(1000), trustlevel: 'Basic' as const, microvolunteering: true, ...person }
  expect(whatToAsk({ me, ...situation })).toBe(step)
})
