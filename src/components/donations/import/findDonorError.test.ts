/*
 * Feeds findDonorError made-up rows and look-ups, to pin down which row's error it reports and how
 * many look-ups overlap.
 */
import { expect, test, vi } from 'vitest'
import { NetworkError } from '@/api/errors'
import { findDonorError } from './findDonorError'

/**
 * Rows are numbered from 2, below the header, so user 2 in rows(1, 2, 3) is on row 3.
 */
const rows = (...userids: number[]) =>
  userids.map((userid, i) => ({
    userid,
    email: `${userid}@example.test`,
    amount: 1,
    date: '',
    reference: '',
    row: i + 2,
  }))

const member = (id: number, email = `${id}@example.test`) => ({ id, emails: [{ id, email }] })

test.each([
  ['User ID 2 on row 3 not found in the system.', async () => undefined],
  [
    'Email 2@example.test on row 3 not found in the emails for user ID 2.',
    async () => member(2, '2@Example.test'),
  ],
  ["Couldn't check user ID 2 on row 3.", () => Promise.reject(new NetworkError())],
])('%s', async (error, lookUp) => {
  // User 3 fails too, on row 4, so the expected message also shows that the first bad row wins.
  const fetchUser = async (id: number) => (id === 1 ? member(1) : lookUp())
  expect(await findDonorError(rows(1, 2, 3), fetchUser)).toContain(error)
})

test('looks each member up once, four at a time', async () => {
  let running = 0
  let most = 0
  const fetchUser = vi.fn(async (id: number) => {
    most = Math.max(most, ++running)
    await new Promise((resolve) => setTimeout(resolve))
    running--
    return member(id)
  })
  // 7 and 50 share no factor, so the 200 rows name each of 50 members four times.
  const userids = Array.from({ length: 200 }, (_, i) => 1 + ((i * 7) % 50))
  expect(await findDonorError(rows(...userids), fetchUser)).toBeUndefined()
  expect([fetchUser.mock.calls.length, most]).toEqual([50, 4])
})
