import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { createApp, h, ref } from 'vue'
import { provideApi, type Api } from '@/api'
import type { DashboardQuery } from '@/api/DashboardAPI'
import { APIError } from '@/api/errors'
import type { Dashboard } from '@/records/statistics'
import { scopeQuery, useDashboard, type DashboardFigures } from './useDashboard'

const period = { start: new Date('2024-03-01T10:00Z'), end: new Date('2024-03-08T10:00Z') }

/** A widget about a group, and what it asks the server. */
function open(first: number) {
  const asked: {
    group?: number | null
    answer: (dashboard: Dashboard) => void
    refuse: (e: Error) => void
  }[] = []
  const fetch = ({ group }: DashboardQuery) =>
    new Promise<Dashboard>((answer, refuse) => asked.push({ group, answer, refuse }))

  const groupid = ref(first)
  let dashboard!: DashboardFigures
  const Widget = {
    setup() {
      dashboard = useDashboard(() =>
        groupid.value
          ? { components: ['RecentCounts'], ...scopeQuery({ groupid: groupid.value, ...period }) }
          : undefined,
      )
      return () => h('div')
    },
  }
  const install = (app: ReturnType<typeof createApp>) =>
    provideApi(app, { dashboard: { fetch } } as unknown as Api)
  mount(Widget, { global: { plugins: [install] } })
  return { asked, dashboard, groupid }
}

const counts = (newmessages: number): Dashboard => ({ RecentCounts: { newmessages, newmembers: 0 } })

it('asks again when its question changes, and drops the answer to the old one', async () => {
  const { asked, dashboard, groupid } = open(1)
  groupid.value = 2
  await flushPromises()
  expect(asked.map(({ group }) => group)).toEqual([1, 2])

  asked[1]!.answer(counts(22))
  await flushPromises()
  asked[0]!.answer(counts(11))
  await flushPromises()
  expect(dashboard).toMatchObject({ figures: counts(22), loading: false })
})

it('says why there are no figures, and can be asked again', async () => {
  const { asked, dashboard } = open(1)
  asked[0]!.refuse(
    new APIError({ path: '', method: '' }, { data: { ret: 3, status: 'No such group' } }, 'refused'),
  )
  await flushPromises()
  expect(dashboard).toMatchObject({ failure: 'No such group', loading: false })

  void dashboard.fetch()
  expect(dashboard).toMatchObject({ failure: undefined, loading: true })
  asked[1]!.answer(counts(1))
  await flushPromises()
  expect(dashboard).toMatchObject({ figures: counts(1), loading: false })
})

it('asks nothing without a question', async () => {
  const { asked, dashboard, groupid } = open(0)
  expect(asked).toHaveLength(0)
  expect(dashboard.loading).toBe(false)
  groupid.value = 5
  await flushPromises()
  expect(asked).toHaveLength(1)
})

it.each([
  [undefined, { allgroups: true, systemwide: false, group: undefined }],
  [-2, { allgroups: false, systemwide: true, group: undefined }],
  [7, { allgroups: false, systemwide: false, group: 7 }],
])('asks about the choice %s', (groupid, query) => {
  expect(scopeQuery({ groupid, ...period })).toEqual({
    start: '2024-03-01T10:00:00.000Z',
    end: '2024-03-08T10:00:00.000Z',
    ...query,
  })
})
