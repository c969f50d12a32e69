/*
 * Mounts the strip of counts and buttons for one poster and reads the lists that its buttons open.
 * Both tests use the same three posts, one in group 1 and two in group 5. The group list is faked
 * to answer in the first test and to reject in the second.
 */
import { expect, it, vi } from 'vitest'
import { lost, press, showModerator } from '@/testing/screens'
import ModPostingHistory from './ModPostingHistory.vue'

const post = (id: number, type: string, groupid: number, day: number, more = {}) => ({
  id,
  type,
  groupid,
  subject: `Post ${id}`,
  arrival: `2024-03-0${day}T10:00:00Z`,
  collection: 'Approved',
  ...more,
})

/**
 * Oldest first, so the order expected below can't come from the data itself.
 */
const messagehistory = [
  post(1, 'Offer', 1, 1, { outcome: 'Taken', collection: 'Pending' }),
  post(2, 'Wanted', 5, 2),
  post(3, 'Offer', 5, 3),
]

it("lists somebody's posts by what was pressed, newest first, with the names of all their groups", async () => {
  const list = vi.fn().mockResolvedValue([{ id: 5, nameshort: 'Eastmoor', namedisplay: 'Eastmoor Trovana' }])
  const user = { id: 8, displayname: 'Oscar Finch', messagehistory, modmails: 2 }
  const strip = showModerator(ModPostingHistory, { user }, { group: { list } })
  expect(strip.findAll('button').map((button) => button.text())).toEqual([
    '2 OFFERs',
    '1 WANTED',
    '2 ModMails',
    'Posts',
    'Logs',
  ])
  // Showing the counts needs no names, so nothing is fetched until a list is opened.
  expect(list).not.toHaveBeenCalled()

  // Runs of white space become one space, because the dots in the patterns below don't match a
  // line break.
  const shown = () =>
    [...document.querySelectorAll('.modal li')].map((row) => row.textContent!.replace(/\s+/g, ' '))
  await press('Posts')
  await vi.waitFor(() => expect(shown()).toHaveLength(3))
  await press('Close')
  await strip.get('[title="Recent OFFERs"]').trigger('click')
  await vi.waitFor(() => expect(shown()).toHaveLength(2))
  expect(shown()[0]).toMatch(/Post 3.*on Eastmoor Trovana, still open/)
  expect(shown()[1]).toMatch(/Post 1.*on Ashcombe Trovana, now Taken Pending/)
  // Two lists were opened, but the names were fetched for the first alone.
  expect(list).toHaveBeenCalledOnce()
})

it('shows the numbers of other groups, and raises no error, when their names fail to load', async () => {
  const user = { id: 8, displayname: 'Oscar Finch', messagehistory }
  showModerator(ModPostingHistory, { user }, { group: { list: () => Promise.reject(lost) } })
  await press('Posts')
  // Post 3 is the newest and so comes first; its group is 5.
  await vi.waitFor(() => expect(document.querySelector('.modal li')?.textContent).toContain('on #5'))
})
