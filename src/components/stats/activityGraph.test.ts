/*
 * Checks how the activity graph picks its units, turns the server's figures into rows and decides
 * which graphs to offer. The first tests call the plain functions with fixed periods; the last one
 * mounts the component and records what it asks the API for.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { expect, it } from 'vitest'
import type { App } from 'vue'
import { provideApi, type Api } from '@/api'
import type { DashboardQuery } from '@/api/DashboardAPI'
import type { Dashboard } from '@/records/statistics'
import ActivityGraph from './ActivityGraph.vue'
import { graphsFor, rowsOf, unitsFor, type GraphType, type Units } from './activityGraph'

/**
 * The end has an earlier time of day than the start, so a period isn't a whole number of 24-hour
 * days. The results must depend on the dates alone.
 */
const period = (start: string, end: string) => ({
  start: new Date(`${start}T10:00`),
  end: new Date(`${end}T09:00`),
})

// The pairs lie on both sides of a limit: 31 days of March go by day, one day more by week. Two
// full years still go by month, one day more by year.
it.each([
  ['2024-03-01', '2024-03-31', 'day'],
  ['2024-03-01', '2024-04-01', 'week'],
  ['2023-02-01', '2024-02-29', 'month'],
  ['2022-01-01', '2023-12-31', 'month'],
  ['2022-01-01', '2024-01-01', 'year'],
])('shows %s to %s by %s', (start, end, units) => {
  expect(unitsFor(period(start, end))).toBe(units)
})

const february = period('2024-02-01', '2024-02-29')

/**
 * Each case has a name, a graph, its units, the server's figures and the expected rows. Rounding
 * comes last: 12 + 3.7 gives 16, and four single posts with 3 offers in 4 give 4 × 0.75 = 3, where
 * rounding each first would give 4. By day, 8 posts give 6 offers and 7 give 5.25, so 5. With no
 * offers and no wanteds the share would be 0 / 0, and the row must still show 0.
 */
const CASES: [string, GraphType, Units, Dashboard, [string, number][]][] = [
  [
    'adds up a week, fractions included, and leaves out what lies around the period',
    'Activity',
    'week',
    {
      Activity: [
        { date: '2024-01-31', count: 50 },
        { date: '2024-02-05', count: 12 },
        { date: '2024-02-11', count: 3.7 },
        { date: '2024-02-12', count: 1 },
        { date: '2024-03-01', count: 50 },
      ],
    },
    [
      ['w/c 05-Feb', 16],
      ['w/c 12-Feb', 1],
    ],
  ],
  [
    'counts the first and the last day whole',
    'Replies',
    'day',
    {
      Replies: [
        { date: '2024-02-01', count: 1 },
        { date: '2024-02-29', count: 2 },
      ],
    },
    [
      ['01 Feb 2024', 1],
      ['29 Feb 2024', 2],
    ],
  ],
  [
    'adds shares of single posts before rounding',
    'Offers',
    'month',
    {
      ApprovedMessageCount: ['01', '02', '03', '04'].map((day) => ({ date: `2024-02-${day}`, count: 1 })),
      MessageBreakdown: { Offer: 3, Wanted: 1 },
    },
    [['Feb 2024', 3]],
  ],
  [
    'estimates the offers from the split of the whole period',
    'Offers',
    'day',
    {
      ApprovedMessageCount: [
        { date: '2024-02-01', count: 8 },
        { date: '2024-02-02', count: 7 },
      ],
      MessageBreakdown: { Offer: 30, Wanted: 10 },
    },
    [
      ['01 Feb 2024', 6],
      ['02 Feb 2024', 5],
    ],
  ],
  [
    'draws nothing out of nothing',
    'Wanteds',
    'day',
    {
      ApprovedMessageCount: [{ date: '2024-02-01', count: 0 }],
      MessageBreakdown: { Offer: 0, Wanted: 0 },
    },
    [['01 Feb 2024', 0]],
  ],
]

it.each(CASES)('%s', (_, type, units, figures, rows) => {
  expect(rowsOf(type, figures, february, units)).toEqual(rows)
})

// Here -2 is the whole network, and no id means several communities together.
it('counts people in one community, or in the whole network, but not in several', () => {
  const offered = (groupid?: number) =>
    graphsFor({ approvedmembers: true }, groupid).some(({ value }) => value === 'ApprovedMemberCount')
  expect([offered(5), offered(-2), offered()]).toEqual([true, true, false])
})

it('counts the members of one community; for several together it shows another graph', async () => {
  const asked: DashboardQuery['components'][] = []
  // Notes the components of each request, then answers with no figures.
  const fetch = async ({ components }: DashboardQuery) => (asked.push(components), {})
  const install = (app: App) => provideApi(app, { dashboard: { fetch } } as unknown as Api)
  const graph = mount(ActivityGraph, {
    props: {
      groupid: 5 as number | null,
      start: new Date('2024-03-01'),
      end: new Date('2024-03-08'),
      approvedmembers: true,
    },
    global: { plugins: [createPinia(), install] },
  })
  const shown = () => graph.get('h2').text()

  await graph.get('[aria-label=Show]').setValue('ApprovedMemberCount')
  expect(shown()).toBe('Trovanars')
  // The chosen graph isn't offered for several communities, so the component has to fall back to
  // one that is, and fetch its figures anew.
  await graph.setProps({ groupid: null })
  await flushPromises()
  expect(shown()).toBe('Activity')
  expect(asked).toEqual([['Activity'], ['ApprovedMemberCount'], ['Activity']])
})
