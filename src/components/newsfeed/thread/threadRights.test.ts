/*
 * Checks which menu entries each kind of viewer is offered, depending on the type of the thread
 * and whether it is hidden.
 */
import { expect, it } from 'vitest'
import { threadRights } from './threadRights'

const member = { isAuthor: false, mod: false, supportOrAdmin: false }
const moderator = { ...member, mod: true }
/**
 * Support builds on the moderator, so it has mod set as well.
 */
const VIEWERS = {
  member,
  author: { ...member, isAuthor: true },
  moderator,
  support: { ...moderator, supportOrAdmin: true },
}

it.each([
  ['member', 'Message', true, ''],
  ['author', 'Message', true, 'edit delete'],
  ['author', 'Noticeboard', false, 'delete'],
  ['moderator', 'Message', true, 'edit delete refer'],
  ['moderator', 'AboutMe', false, 'edit delete'],
  ['support', 'AboutMe', false, 'edit delete refer'],
  ['support', 'Message', true, 'edit delete refer unhide'],
] as const)('for the %s of type %s (hidden: %s) allows "%s"', (viewer, type, hidden, expected) => {
  const rights = Object.entries(threadRights({ type, hidden }, VIEWERS[viewer]))
  // The names are joined in the order in which threadRights returns them, so the expected texts
  // must keep that order.
  expect(rights.flatMap(([right, allowed]) => (allowed ? right : [])).join(' ')).toBe(expected)
})
