/*
 * Checks which communities the map shows, how regions are matched, and which communities are
 * offered for joining.
 */
import { expect, it } from 'vitest'
import type { Group } from '@/records/group'
import { closestGroups, groupsOnMap, isInRegion, regionsOf } from './mapGroups'

/**
 * The defaults pass each filter of groupsOnMap and lie at the centre of the view used in the last
 * test, so a case states only what differs.
 */
const group = (namedisplay: string, more: Partial<Group> = {}) =>
  ({ namedisplay, type: 'Trovana', onmap: 1, publish: 1, lat: 52, lng: -1, ...more }) as Group
const names = (groups: Group[]) => groups.map(({ namedisplay }) => namedisplay)

it('shows published communities that have a position, by name', () => {
  // Each entry breaks one condition. Two zero coordinates count as no position.
  const hidden = [{ onmap: 0 }, { publish: 0 }, { lat: 0, lng: 0 }, { type: 'Other' }] as const
  const groups = [group('Cole'), group('birch'), ...hidden.map((more) => group('Hidden', more))]
  // The collator ignores case. A plain sort would put the capital C first.
  expect(names(groupsOnMap(groups))).toEqual(['birch', 'Cole'])
})

it('ignores blanks around regions, and their case in links', () => {
  const groups = [
    group('A', { region: 'Wales' }),
    group('B', { region: ' East ' }),
    group('C', { region: 'East' }),
    group('D', { region: '' }),
  ]
  expect(regionsOf(groups)).toEqual(['East', 'Wales'])
  expect(names(groups.filter((one) => isInRegion(one, 'EAST ')))).toEqual(['B', 'C'])
  // Not even D matches, although its own region is empty too.
  expect(groups.filter((one) => isInRegion(one, ''))).toEqual([])
})

it('offers the communities in view that reach the centre, nearest first', () => {
  const view = { center: { lat: 52, lng: -1 }, bounds: { swlat: 51.5, swlng: -2, nelat: 52.5, nelng: 0 } }
  const groups = [
    group('No limit', { lat: 52.4, showjoin: 0 }),
    group('Too far', { lat: 52.1, showjoin: 5 }),
    group('Out of view', { lat: 53 }),
    group('Second centre', { lat: 53, altlat: 52.05, altlng: -1, showjoin: 5 }),
  ]
  // A tenth of a degree of latitude is about 7 miles, so "Too far" exceeds its limit of 5. The
  // second centre is about 3.5 miles away and within it. "No limit" is about 28 miles away, but a
  // `showjoin` of 0 sets no limit.
  expect(names(closestGroups(groups, view))).toEqual(['Second centre', 'No limit'])
})
