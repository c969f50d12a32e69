/*
 * Holds the lightweight page search against vue-router's own matching, for a list of sample
 * addresses.
 */
import { expect, it } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { routes } from 'vue-router/auto-routes'
import { SAMPLE_ADDRESSES } from '../../tests/helpers/sampleAddresses'
import { findPage } from './findPage'

it('finds the same pages as the router', () => {
  const router = createRouter({ history: createMemoryHistory(), routes })
  const addresses = Object.values(SAMPLE_ADDRESSES)
    .flat()
    .map((address) => new URL(address, 'http://localhost').pathname)
  const found = addresses.map((address) => findPage(routes, address)?.name)
  expect(found).toEqual(addresses.map((address) => router.resolve(address).name))
  // An address that neither side knows gives undefined twice and would pass above, so many
  // different pages must have been found.
  expect(new Set(found).size).toBeGreaterThan(100)
})
