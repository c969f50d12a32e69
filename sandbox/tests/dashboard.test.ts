/*
 * Asks the dashboard of a running sandbox for figures and checks their dates, their number and who
 * gets them. The sandbox is started once for all tests, which only read. Each signs in through
 * `clientsOf`, so the answer depends on who asks.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import type { Figure } from '../../src/records/statistics'
import { clientsOf, startSandbox, stopSandbox } from './testing'

beforeAll(startSandbox)
afterAll(stopSandbox)

/**
 * Gives the first day of a month in UTC. A month below zero rolls into the year before: in March,
 * 13 months ago is month 2 - 13 = -11, which is 1 February of last year.
 */
const monthsAgo = (months: number) => {
  const today = new Date()
  return new Date(Date.UTC(today.getUTCFullYear(), today.getUTCMonth() - months, 1))
    .toISOString()
    .slice(0, 10)
}
const lastMonth = { start: monthsAgo(1), end: monthsAgo(0) }

it('counts each day of the period once, without its end date', async () => {
  const { dashboard } = await clientsOf('member')
  const { ApprovedMessageCount: figures } = await dashboard.fetch({
    ...lastMonth,
    components: ['ApprovedMessageCount'],
    group: 4,
  })
  const days = (Date.parse(lastMonth.end) - Date.parse(lastMonth.start)) / 86_400_000
  expect(figures).toHaveLength(days)
  expect(figures![0]).toEqual({ date: lastMonth.start, count: 1 })
  expect(figures!.at(-1)!.date < lastMonth.end).toBe(true)
})

it('has figures of 13 whole months', async () => {
  const { dashboard } = await clientsOf('moderator')
  const { OutcomesPerMonth } = await dashboard.fetch({
    components: ['OutcomesPerMonth'],
    systemwide: true,
    start: monthsAgo(13),
    end: monthsAgo(0),
  })
  expect(OutcomesPerMonth).toHaveLength(13)
  expect((OutcomesPerMonth as Figure[]).every(({ count }) => Number(count) > 1000)).toBe(true)
})

it('names members to moderators only', async () => {
  const query = { ...lastMonth, components: ['ModeratorsActive' as const], group: 1 }
  expect((await (await clientsOf('moderator')).dashboard.fetch(query)).ModeratorsActive).toHaveLength(3)
  // A member gets an answer without the component, not a refusal.
  expect(await (await clientsOf('member')).dashboard.fetch(query)).toEqual({})
})
