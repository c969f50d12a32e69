/*
 * Mounts the actions on a member for a moderator, with mocked API calls, and works through the
 * dialogs for removing, banning and reporting. The dialogs are looked up in `document`, not in the
 * mounted part. The checks cover which buttons are on offer, what is sent, and that nothing is
 * sent before the moderator confirms.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import ModMemberActions from './ModMemberActions.vue'
import { lost, press, showModerator } from '@/testing/screens'

/**
 * Takes the latitude first but writes the longitude first, as WKT does, and repeats the first
 * corner to close the ring.
 */
const square = (lat: number, lng: number) =>
  `POLYGON((${lng} ${lat},${lng + 1} ${lat},${lng + 1} ${lat + 1},${lng} ${lat}))`
const memberof = [{ id: 1 }, { id: 5 }]
const mylocation = { lat: 53.5, lng: -1.5 }

const group = { fetch: vi.fn() }
const user = { fetch: vi.fn() }
const memberships = { leaveGroup: vi.fn(), ban: vi.fn() }
const spammers = { add: vi.fn() }

beforeEach(() => {
  group.fetch.mockResolvedValue({ id: 5, nameshort: 'Eastmoor', cga: square(53, -2) })
  user.fetch.mockResolvedValue({ id: 8, displayname: 'Oscar Finch', memberof, settings: { mylocation } })
  // Also forgets the recorded calls, so that the checks for no call at all don't see those of an
  // earlier test.
  for (const call of [memberships.leaveGroup, memberships.ban, spammers.add]) call.mockReset()
})

const oscar = { id: 8, displayname: 'Oscar Finch', memberof }
/**
 * `spammer` is part of the user, while the rest are props of the component itself.
 */
const show = ({ spammer, ...props }: { spammer?: object; groupid?: number } = {}) =>
  showModerator(
    ModMemberActions,
    { user: { ...oscar, spammer }, ...props },
    { group, user, memberships, spammers },
  )

// A ban takes away Remove and Ban, a place on the list takes away Spammer, and without a community
// only Spammer is left.
it.each([
  [{ groupid: 1 }, ['Remove', 'Ban', 'Spammer', 'Add note']],
  [{ groupid: 1, banned: true }, ['Spammer', 'Add note']],
  [{ groupid: 1, spammer: { id: 1, collection: 'Whitelisted' } }, ['Remove', 'Ban', 'Add note']],
  [{}, ['Spammer']],
])('offers %o: %o', (props, labels) => {
  const buttons = show(props).findAll('button')
  expect(buttons.map((button) => button.text())).toEqual(labels)
})

it('removes somebody from a community that was not known before, once that is confirmed', async () => {
  const part = show({ groupid: 5 })
  await press('Remove')
  // The props hold only the id 5, so the name must come from `group.fetch`.
  expect(document.querySelector('.modal-title')!.textContent).toBe('Remove Oscar Finch from Eastmoor?')
  await press('Cancel')
  expect(memberships.leaveGroup).not.toHaveBeenCalled()

  await press('Remove')
  await press('Confirm')
  expect(memberships.leaveGroup).toHaveBeenCalledWith({ userid: 8, groupid: 5 })
  expect(part.text()).not.toContain('Remove')
  // Once for what colleagues have done, and once to show what has changed.
  expect(user.fetch).toHaveBeenCalledTimes(2)
})

// A home inside the area brings the warning. With no home known, it depends on the communities:
// being on 1 and 5 brings none, being on 5 alone does.
it.each([
  ['inside its area', mylocation, memberof, true],
  ['outside of it', { lat: 51, lng: 0 }, memberof, false],
  ['nowhere', null, memberof, false],
  ['nowhere, and on no other community', null, [{ id: 5 }], true],
])('warns before a ban of somebody who lives %s', async (_, home, groups, warns) => {
  const somebody = { id: 8, displayname: 'Oscar Finch', memberof: groups, settings: { mylocation: home } }
  // The props list both communities and no home in all four cases, so the warning has to follow
  // from this fetched record.
  user.fetch.mockResolvedValue(somebody)
  show({ groupid: 5 })
  await press('Ban')
  const dialog = document.querySelector('.modal')!
  expect(dialog.textContent!.includes('absolute last resort')).toBe(warns)
  expect(memberships.ban).not.toHaveBeenCalled()
})

it('reports nobody without a reason, and keeps the reason when the report is refused', async () => {
  show({ groupid: 1 })
  await press('Spammer')
  await press('Send Report')
  expect(spammers.add).not.toHaveBeenCalled()

  const field = document.querySelector('textarea')!
  field.value = 'Asks for deposits'
  // Setting `value` from code fires no event, and `v-model` takes the text over on `input`.
  field.dispatchEvent(new Event('input', { bubbles: true }))
  // Refuses only the first report, so the second press can succeed with the text that was kept.
  spammers.add.mockRejectedValueOnce(lost)
  await press('Send Report')
  expect(document.querySelector('textarea')!.value).toBe('Asks for deposits')
  await press('Send Report')
  expect(spammers.add).toHaveBeenLastCalledWith({
    userid: 8,
    reason: 'Asks for deposits',
    collection: 'PendingAdd',
  })
})
